// Making items, revisions, forms, datasets and other objects, and revising.
#pragma once

#include "peers/teamcenter/server/call.h"

namespace Teamcenter {

// With its master form, but without a revision. An empty type is "Item" and an empty id the next free one.
objectS& makeItem(callC& call, const std::string& type, const std::string& id, const std::string& name,
                  const std::string& description);
// With its master form, and named like the item. An empty id is the next letter.
objectS& makeRevision(callC& call, objectS& item, const std::string& id);
// An empty id means the latest.
objectS* findRevision(databaseC& database, const objectS& item, const std::string& id = {});

} // namespace Teamcenter

// A module that has the name of the meta-tree service, but not its export.

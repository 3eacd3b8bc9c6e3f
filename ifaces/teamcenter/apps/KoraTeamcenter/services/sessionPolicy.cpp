// The object property policy: the properties that the server sends along with every object of a type.
#include "ifaces/teamcenter/apps/KoraTeamcenter/services/prx_teamcenter_Services_Core_SessionService.h"
#include "ifaces/teamcenter/libs/api/settings.h"

#include <iterator>
#include <sstream>

namespace {

// The names have blanks between them. The default form has only those that the client's typed accessors read.
struct policyEntryS {
    const char* type;
    const char* fullForm;
    const char* defaultForm = "";
};

constexpr policyEntryS policyTable[] = {
    {"WorkspaceObject", "object_string object_type owning_user owning_group last_mod_date checked_out "
                        "release_status_list process_stage_list owning_site object_desc revision_number"},
    {"Folder", ""},
    {"User",
     "user_name user_id person default_group home_folder newstuff_folder userinbox user_projects license_level"},
    {"Group", "name description object_full_name privilege"},
    {"Role", "role_name description"},
    {"Volume", "volume_name"},
    {"Person", "user_name PA1 PA2 PA3 PA4 PA5 PA6 PA7 PA8 PA9 PA10"},
    {"GroupMember", "ga user_name"},
    {"Discipline", "discipline_name default_rate default_currency"},
    {"Item", "item_id has_variant_module is_configuration_item is_vi revision_list", "item_id"},
    {"ItemRevision", "item_revision_id has_variant_module is_vi items_tag is_IRDC fms_tickets",
     "item_revision_id items_tag"},
    {"TransferMode", "object_name object_desc context_string direction incremental schema_format multi_site "
                     "closure_rules filters prop_sets xslt_files config_objs action_list"},
    {"ClosureRule", "name description scope schema_format clauses"},
    {"Filter", "name description scope schema_format clauses"},
    {"PIEActionRule", "name description scope schema_format actionLocation actionName"},
    {"PropertySet", "name description scope clauses"},
    {"TransferOptionSet", "object_name object_desc scope site transfermode option_realnames option_displaynames "
                          "option_initialvalues option_groupnames option_descriptions option_readonlyflags"},
    {"TC_Project", "project_id project_name project_desc is_active object_name object_string object_desc"},
    {"TC_WorkContext", "object_string object_name object_desc loginuser_groupmember workcontext_name workcontext_desc"},
    {"BOMLine",
     "bl_has_children bl_is_variant bl_has_substitutes bl_is_packed bl_is_orphan bl_is_all_history_line bl_load_state "
     "bl_has_module bl_is_vi bl_has_global_alternates bl_view_type bl_indented_title bl_affecting_ice_types bl_item "
     "bl_item_owning_site bl_revision bl_parent bl_window bl_quantity bl_appearance bl_is_pending_cut "
     "bl_quick_num_children bl_pack_master bl_sequence_no bl_item_uom_tag bl_rev_release_status_list "
     "bl_rev_has_variants bl_variant_state bl_variant_condition bl_compare_change bl_quantity_change "
     "bl_revision_change bl_rev_object_type bl_formatted_title bl_rev_checked_out bl_rev_checked_out_user "
     "bl_fg_colour_int_as_str bl_bg_colour_int_as_str bl_is_precise bl_properties_in_context bl_property_context_tags "
     "bl_property_ic_context_types bl_visible_parent bl_occ_type bl_line_object bl_is_classified "
     "bl_pending_edit_status bl_item_object_desc bl_occurrence bl_item_has_variant_module bl_rev_is_vi "
     "PortalPSEColumnsShownPref ProductColumnsShownPref WorkareaColumnsShownPref"},
    {"BOPLine", "bl_me_refobj bl_me_op_has_useditems"},
    {"ImanItemBOPLine", "bl_me_refobj bl_me_op_has_useditems ProcessColumnsShownPref"},
    {"GDEBOPLine", "ProcessColumnsShownPref"},
    {"AppGroupBOPLine", "ProcessColumnsShownPref bl_me_appgroup"},
    {"BOPWindow", ""},
    {"EffectivityMapping", "effectivity sub_unit sub_date sub_end_item sub_end_itemrev"},
    {"Effectivity", "end_item end_item_rev range_text unit_range_text effectivity_dates date_open_ended_status "
                    "unit_open_ended_status range_type effectivity_protection"},
    {"Dataset", "revision_number"},
    {"RevisionRule", "object_name object_desc object_string user_visible suppressed"},
    {"SCMServer", "scm_type object_name scm_server_uuid scm_replica_id"},
    {"SCMConfigContext", "scm_config_type scm_config_rule scm_server"},
    {"SCMCompoundElement", "object_name scm_elements scm_server"},
    {"SCMVersionObject", "object_name scm_config_context scm_element scm_checkout_view"},
    {"AllocationLine",
     "allocation_line_name allocation_line_type allocation_line_allocation allocation_line_window "
     "allocation_line_sources allocation_line_targets allocation_line_reason allocation_line_condition "
     "allocation_line_ic_name_list allocation_line_conf_ic_name_list allocation_line_is_conf_by_ic "
     "allocation_line_is_changed_by_ic allocation_line_is_added_by_ic allocation_line_is_removed_by_ic "
     "allocation_line_ic_effectivity allocation_line_ic_release_status allocation_line_ic_intent "
     "allocation_line_affecting_ice_types allocation_line_ice_tags"},
    {"POM_imc", "site_id name"},
    {"AllocationWindow",
     "allocation_window_context allocation_window_revrule allocation_window_icm_flag allocation_window_icrev"},
    {"AppInterface", "request_objects object_name object_desc owning_user owning_group tm_export tm_import"},
    {"RequestObject", "request_type status status_msg state state_msg update_type processed_on processed_by scope "
                      "object_name object_desc can_process"},
    {"EPMTaskTemplate", "template_name"},
    {"IncrementalChangeElement", "change_type"},
    {"TCCalendar", "base_calendar_tag tccal_name tccal_desc sun_ranges mon_ranges tue_ranges wed_ranges thu_ranges "
                   "fri_ranges sat_ranges tccal_type time_zone"},
    {"TCCalendarEvent", "event_expiry_date event_range event_type first_recur_end first_recur_start num_recurrences "
                        "recur_days_of_week recur_interval recur_month recur_weeks_of_month tccalendar_tag"},
    {"Range", "range_start range_end"},
    {"Schedule", "object_name object_desc activeschbaseline_tag customer_name customer_number is_baseline "
                 "base_schedule_cost schedule_deliverable_list sch_summary_task schedulemember_taglist start_date "
                 "sum_rollup_status finish_date priority status published links_allowed rights_mask dates_linked "
                 "percent_linked is_template schedule_type is_public act_date_preference sch_notification_count "
                 "sch_subscription_count notifications_enabled wbsformat wbsvalue end_date_scheduling recalc_type"},
    {"ScheduleTask",
     "object_name object_desc schedule_tag ms_integration_link is_baseline baseline_var_cost original_task_tag "
     "child_task_taglist parent_task_tag privileged_user priority fixed_type auto_complete task_type constraint "
     "start_date finish_date work_estimate duration sch_task_notification_count sch_task_subscription_count "
     "workflow_template workflow_trigger_type sch_task_deliverable_list wbs_code approved_work cost_form_info "
     "bill_type billrate_tag bill_code bill_sub_code fixed_cost_taglist work_complete complete_percent "
     "actual_start_date actual_finish_date status workflow_process ResourceAssignment"},
    {"ResourceAssignment", "primary_object secondary_object resource_level discipline"},
    {"TaskDependency", "secondary_object primary_object dependency_type lag_time"},
    {"SchDeliverable", "deliverable_type deliverable_name deliverable_inst"},
    {"SchTaskDeliverable", "schedule_deliverable submit_type"},
    {"ScheduleMember", "member_priv resource_tag costvalue_form_tag"},
    {"BillRate", "object_name tc_type costvalue_form_tag"},
    {"SchedulingFixedCost", "cost_name accrual_type use_actual_cost bill_code bill_sub_code bill_type"},
    {"CostValue", "cost currency"},
    {"SchMgtCostFormStorage", "bill_code bill_sub_code bill_type billrate_tag fixed_cost_taglist"},
    {"TimeSheetEntry", "date minutes billrate_tag bill_code bill_sub_code bill_type scheduletask_tag user_tag"},
    {"DMTemplateRevision",
     "ApplicationName ApplicationRelation ApplicationVersion ItemTypesToCreate TemplateType TemplateUnits"},
    {"ImanQuery", "query_class query_name query_flag query_desc results_type", "query_name"},
    {"ReportDefinition", "rd_id rd_name rd_description rd_class rd_source rd_type rd_state rd_folder_name"},
    {"DispatcherRequest",
     "currentState providerName serviceName priority primaryObjects secondaryObjects taskID historyStates historyDates "
     "argumentKeys argumentData dataFilesKeys dataFiles startTime endTime interval type mode creation_date owning_user "
     "owning_group last_mod_user owning_site last_mod_date"},
    {"Mdl0ApplicationModel", "mdl0model_id mdl0revision_id mdl0tc_product_item mdl0tc_product_context "
                             "mdl0config_prod_namespace mdl0config_product_name"},
    {"ConfigurationFamily", "description isMandatory isModelFamily mode name namespace uom"},
};

std::set<std::string> namesIn(const char* list) {
    std::istringstream names(list);
    return {std::istream_iterator<std::string>(names), {}};
}

} // namespace

std::string sessionProxyC::buildObjectPropertyPolicy() {
    Teamcenter::Soa::Common::ObjectPropertyPolicy policy;
    policy.setModifier("POLICY_MODIFIER_WITH_PROPERTIES",
                       readDllSetting("policy_modifier_with_properties", "1") != "0");
    const bool full = readDllSetting("full_object_property_policy", "0") != "0";
    for (const policyEntryS& entry : policyTable)
        policy.addType({entry.type, namesIn(full ? entry.fullForm : entry.defaultForm)});
    return service().installPolicy(policy);
}

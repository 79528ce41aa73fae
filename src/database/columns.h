/*
 * Maps records to rows in both directions: selectAll asks for the columns of a tuple and fills the
 * fields by place, and upsertAll binds the fields in the same order. Because upsertAll takes the
 * first column as the key that decides between insert and update, the id has to stay first in a
 * tuple that is written. A column and its field share one entry, so the entries behind the first
 * may change places. Rule links have two tuples, since their id is computed from other fields.
 */
#pragma once

#include "records/profiles.h"
#include "records/rules.h"
#include "rows.h"

// Which field of a record stands in which column of its table.

inline constexpr std::tuple profileColumns{Column{"id", &Profile::id},
                                           Column{"label", &Profile::label},
                                           Column{"current_group_name", &Profile::currentGroupName},
                                           Column{"url", &Profile::url},
                                           Column{"last_update_date", &Profile::lastUpdateDate},
                                           Column{"overwrite_type", &Profile::overwriteType},
                                           Column{"script_id", &Profile::scriptId},
                                           Column{"match_target", &Profile::matchTarget},
                                           Column{"auto_update_duration_millis", &Profile::autoUpdateDuration},
                                           Column{"subscription_info", &Profile::subscriptionInfo},
                                           Column{"auto_update", &Profile::autoUpdate},
                                           Column{"selected_map", &Profile::selectedMap},
                                           Column{"unfold_set", &Profile::unfoldSet},
                                           Column{"order", &Profile::order}};

// A field of Script outside this list is neither stored nor filled; selectAll leaves it as a new
// record has it.
inline constexpr std::tuple scriptColumns{Column{"id", &Script::id}, Column{"label", &Script::label},
                                          Column{"last_update_time", &Script::lastUpdateTime}};

// Some of these names, such as order, are SQL keywords. columnNames puts quotes around the names,
// but a statement written by hand has to quote them itself. Everything behind the id is
// overwritten when the id exists, so an upsert with another profile_id moves the group to that
// profile.
inline constexpr std::tuple proxyGroupColumns{Column{"id", &ProxyGroup::id},
                                              Column{"profile_id", &ProxyGroup::profileId},
                                              Column{"name", &ProxyGroup::name},
                                              Column{"type", &ProxyGroup::type},
                                              Column{"proxies", &ProxyGroup::proxies},
                                              Column{"use", &ProxyGroup::use},
                                              Column{"url", &ProxyGroup::url},
                                              Column{"interval", &ProxyGroup::interval},
                                              Column{"timeout", &ProxyGroup::timeout},
                                              Column{"max_failed_times", &ProxyGroup::maxFailedTimes},
                                              Column{"lazy", &ProxyGroup::lazy},
                                              Column{"disable_u_d_p", &ProxyGroup::disableUDP},
                                              Column{"filter", &ProxyGroup::filter},
                                              Column{"exclude_filter", &ProxyGroup::excludeFilter},
                                              Column{"exclude_type", &ProxyGroup::excludeType},
                                              Column{"expected_status", &ProxyGroup::expectedStatus},
                                              Column{"include_all", &ProxyGroup::includeAll},
                                              Column{"include_all_proxies", &ProxyGroup::includeAllProxies},
                                              Column{"include_all_providers", &ProxyGroup::includeAllProviders},
                                              Column{"hidden", &ProxyGroup::hidden},
                                              Column{"icon", &ProxyGroup::icon},
                                              Column{"order", &ProxyGroup::order}};

// The order is left out since it belongs to the link: one rule may stand at different places for
// different owners. Writing a rule through this list therefore doesn't move it, and putRule has to
// carry the order over to the link.
inline constexpr std::tuple ruleColumns{Column{"id", &Rule::id},
                                        Column{"rule_action", &Rule::ruleAction},
                                        Column{"content", &Rule::content},
                                        Column{"rule_target", &Rule::ruleTarget},
                                        Column{"rule_provider", &Rule::ruleProvider},
                                        Column{"sub_rule", &Rule::subRule},
                                        Column{"no_resolve", &Rule::noResolve},
                                        Column{"src", &Rule::src}};

// A rule that is read together with its link has the link's order.
inline constexpr auto linkedRuleColumns = std::tuple_cat(ruleColumns, std::tuple{Column{"order", &Rule::order}});

// For reading links, as bindRules does before it changes their owner. In a write, upsertAll would
// take profile_id, the first column here, for the key.
inline constexpr std::tuple ruleLinkColumns{
    Column{"profile_id", &ProfileRuleLink::profileId}, Column{"account_key", &ProfileRuleLink::accountKey},
    Column{"rule_id", &ProfileRuleLink::ruleId}, Column{"scene", &ProfileRuleLink::scene},
    Column{"order", &ProfileRuleLink::order}};

// The key of a link's row. It follows from whom the link belongs to, its rule and its scene, so there is one of each.
QString ruleLinkId(const ProfileRuleLink &link);
// For writing, since readColumn can't assign to what a function returns. upsertAll calls
// ruleLinkId for each link, so the id follows the fields at that moment: a new order updates the
// row, while another owner or scene makes a new row and leaves the old one for the caller to
// delete.
inline constexpr auto storedRuleLinkColumns = std::tuple_cat(std::tuple{Column{"id", &ruleLinkId}}, ruleLinkColumns);

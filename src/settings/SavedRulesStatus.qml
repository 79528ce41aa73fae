import Tarsil.Settings
import Tarsil.Widgets

// Why no rules are shown, and what to do now.
StatusView {
    required property SavedRulesController rules
    readonly property string cause: !rules.ready ? "noScope" : rules.failed ? "failed" : rules.loading ? "loading" : "empty"
    readonly property var looks: ({
        noScope: { icon: "cloud_off", title: "noProfileForRule", text: "savedRulesRequireProfile" },
        failed: { icon: "error_outline", title: "savedRulesLoadFailed", text: "savedRulesLoadFailedDescription",
                  action: "retry" },
        loading: {},
        empty: { icon: "rule_folder", title: "noSavedRules", text: "noSavedRulesDescription", action: "addRule" }
    })
    readonly property var look: looks[cause]

    // In a low window only the words, and then without the button that stands above, too.
    pictured: height > 200 * Theme.scale
    busy: cause === "loading"
    icon: look.icon ?? ""
    title: look.title ? qsTrId(look.title) : ""
    text: look.text ? qsTrId(look.text) : ""
    actionName: "saved-rules-action"
    action: look.action && (cause === "failed" || height > 140 * Theme.scale) ? qsTrId(look.action) : ""
    actionEnabled: !rules.busy
    onTriggered: cause === "failed" ? rules.retry() : rules.addRule()
}

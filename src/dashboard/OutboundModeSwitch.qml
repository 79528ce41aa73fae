import Tarsil.Dashboard
import Tarsil.Widgets

// Rule or global, and TUN, which is on or off on its own.
SegmentedButton {
    id: root

    required property ModeActions modes
    required property string globalName

    strong: true
    options: [
        { value: "rule", text: qsTrId("rule"), icon: "route", name: "rule-mode" },
        { value: "global", text: qsTrId("global"), icon: "public", name: globalName },
        { value: "tun", text: qsTrId("tun"), icon: "account_tree", name: "tun-mode" }
    ]
    value: [modes.rule && "rule", modes.global && "global", modes.tun && "tun"]
    onChosen: mode => {
        if (mode === "rule") modes.selectRuleMode()
        else if (mode === "global") modes.selectGlobalMode()
        else modes.toggleTun()
    }
}

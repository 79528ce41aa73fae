import Tarsil.Settings
import Tarsil.Widgets

// To whom the rules belong.
AdvancedSettingsControlRow {
    required property SavedRulesController rules

    badged: false
    iconSize: 24
    icon.name: rules.accountBound ? "account_circle" : "cloud"
    titleFont: Theme.textFont(14, 600)
    text: rules.accountBound ? qsTrId("savedRulesAccountScope") : qsTrId("savedRulesProfileScope").arg(rules.profileName)
    description: rules.accountBound ? qsTrId("savedRulesAccountHint") : qsTrId("savedRulesProfileHint")
}

import Tarsil.Settings
import Tarsil.Widgets

// A setting that is on or off, in a panel.
AdvancedSettingsControlRow {
    required property SettingSwitch setting

    switchable: true
    value: setting.value
    onToggled: value => setting.value = value
}

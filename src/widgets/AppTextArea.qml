import QtQuick
import QtQuick.Templates as T

// Text of several lines to fill in. The field grows with it up to maximumLines, then it scrolls.
FocusScope {
    id: root

    property alias text: area.text
    property alias placeholderText: area.placeholderText
    property alias inputMethodHints: area.inputMethodHints
    property alias readOnly: area.readOnly
    property string label
    // For assistive tools, where the label stands elsewhere.
    property string spokenLabel: label || placeholderText
    property string error
    // As of AppTextField.
    property bool judged: true
    readonly property string shownError: judged ? error : ""
    property int radius: Theme.radius
    property int minimumLines: 1
    property int maximumLines: 5
    property int maximumLength: 32767
    property bool digitsOnly: false
    // As of AppTextField.
    readonly property bool latin: (inputMethodHints & Qt.ImhExclusiveInputMask) !== 0
    // Enter gives the text away instead of beginning a line.
    property bool enterAccepts: false

    signal accepted
    // By the user.
    signal edited

    function selectAll() {
        area.selectAll()
    }
    function takeEnter(event: KeyEvent) {
        event.accepted = enterAccepts
        if (enterAccepts && !event.isAutoRepeat) accepted()
    }

    implicitWidth: 280
    implicitHeight: ground.labelHeight + ground.errorHeight + 28
        + Math.min(maximumLines * oneLine, Math.max(minimumLines * oneLine, area.contentHeight))
    opacity: Theme.presenceOf(root)

    // Chinese and Japanese lines are higher than those of the field's own font, but an empty one isn't: the first tells.
    readonly property real oneLine: Math.max(metrics.lineSpacing,
        area.contentHeight > 0 ? area.positionToRectangle(0).height : 0)

    FontMetrics {
        id: metrics

        font: area.font
    }

    FieldGround {
        id: ground

        anchors.fill: parent
        anchors.topMargin: labelHeight
        anchors.bottomMargin: errorHeight
        field: area
        label: root.label
        error: root.shownError
        radius: root.radius
    }

    Flickable {
        id: scroll

        anchors.fill: ground
        anchors.margins: 2
        clip: contentHeight > height
        boundsBehavior: Flickable.StopAtBounds

        T.ScrollBar.vertical: ThinScrollbar {}

        T.TextArea.flickable: T.TextArea {
            id: area

            readonly property string spokenDescription: root.shownError || placeholderText

            focus: true
            padding: 12
            leftPadding: 14
            rightPadding: 14
            wrapMode: TextEdit.Wrap
            textFormat: TextEdit.PlainText
            font: Theme.bodyMedium
            color: Theme.onSurface
            placeholderTextColor: Theme.onSurfaceVariant
            selectionColor: Theme.primary
            selectedTextColor: Theme.onPrimary
            selectByMouse: true
            Accessible.name: root.spokenLabel

            onTextChanged: {
                const seen = root.latin ? text.split(ground.unseen).join("") : text
                const usual = root.latin ? seen.normalize("NFKC").replace(/。/g, ".") : text
                const allowed = (root.digitsOnly ? usual.replace(/\D/g, "") : usual).slice(0, root.maximumLength)
                if (allowed !== text) {
                    const cursor = cursorPosition - (text.length - allowed.length)
                    text = allowed
                    cursorPosition = Math.max(0, Math.min(length, cursor))
                }
                if (activeFocus) root.edited()
            }
            Keys.onReturnPressed: event => root.takeEnter(event)
            Keys.onEnterPressed: event => root.takeEnter(event)
            // These leave the field, as everywhere.
            Keys.onTabPressed: nextItemInFocusChain(true).forceActiveFocus(Qt.TabFocusReason)
            Keys.onBacktabPressed: nextItemInFocusChain(false).forceActiveFocus(Qt.BacktabFocusReason)

            TextMenu { field: area }

            AppText {
                x: area.leftPadding
                y: area.topPadding
                width: area.width - area.leftPadding - area.rightPadding
                visible: area.length === 0 && area.preeditText === ""
                text: area.placeholderText
                color: area.placeholderTextColor
                Accessible.ignored: true
            }
        }
    }
}

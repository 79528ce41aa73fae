import QtQuick
import QtQuick.Layouts
import Tarsil.Tools
import Tarsil.Widgets

// Asks for a proxy of the user's own, a new one or changes of one.
AppDialogFrame {
    id: root

    required property ChainProxyDialogController proxies
    required property var entry
    readonly property bool edits: entry.name !== ""
    property int protocol: entry.protocol
    property string problem
    readonly property Form form: Form { fields: [name, server, port] }

    function save() {
        problem = ""
        if (!form.check()) return
        if (proxies.isChainProxyNameTaken(name.text, entry.name)) {
            problem = qsTrId("proxyNameDuplicate")
            return
        }
        answer({
            name: name.text,
            protocol: protocol,
            server: server.text,
            port: port.text,
            username: username.text,
            password: password.text
        })
    }

    bodyHeight: maximumHeight
    title: edits ? qsTrId("editProxy") : qsTrId("addProxy")
    spacing: 14
    onAccepted: save()
    onAboutToShow: name.focus = true

    component Field: AppTextField {
        Layout.fillWidth: true
        radius: Theme.fieldRadius
    }

    Field {
        id: name

        objectName: "chain-proxy-name"
        label: qsTrId("name")
        text: root.entry.name
        error: text.trim() ? "" : qsTrId("requiredField")
    }

    DropDown {
        objectName: "chain-proxy-protocol"
        Layout.fillWidth: true
        radius: Theme.fieldRadius
        label: qsTrId("protocolLabel")
        options: [{ value: 0, text: "SOCKS5" }, { value: 1, text: "HTTP" }]
        value: root.protocol
        onChosen: value => root.protocol = value
    }

    Field {
        id: server

        objectName: "chain-proxy-server"
        label: qsTrId("proxyServer")
        text: root.entry.server
        inputMethodHints: Qt.ImhUrlCharactersOnly
        error: {
            if (!text.trim()) return qsTrId("requiredField")
            // As proxies are sold, in one line with protocol, port and name. An IPv6 address has colons, too.
            return /[/@]|\..*:/.test(text) ? qsTrId("bypassDomainInvalid") : ""
        }
    }

    Field {
        id: port

        objectName: "chain-proxy-port"
        label: qsTrId("port")
        text: root.entry.port > 0 ? String(root.entry.port) : ""
        inputMethodHints: Qt.ImhDigitsOnly
        error: root.proxies.isPortText(text) ? "" : qsTrId("invalidPort")
    }

    Field {
        id: username

        objectName: "chain-proxy-username"
        label: qsTrId("username")
        text: root.entry.username
        placeholderText: qsTrId("optional")
    }

    PasswordField {
        id: password

        objectName: "chain-proxy-password"
        Layout.fillWidth: true
        radius: Theme.fieldRadius
        label: qsTrId("password")
        text: root.entry.password
        placeholderText: qsTrId("optional")
    }

    RowLayout {
        Layout.fillWidth: true
        visible: root.problem !== ""
        spacing: Theme.gap

        AppIcon { Layout.alignment: Qt.AlignTop; name: "error"; color: Theme.error }
        NewsText {
            objectName: "chain-proxy-problem"
            Layout.fillWidth: true
            text: root.problem
            color: Theme.error
        }
    }

    actions: [
        TextButton {
            objectName: "dialog-cancel"
            text: qsTrId("cancel")
            onClicked: root.close()
        },
        FilledButton {
            objectName: "dialog-confirm"
            text: root.edits ? qsTrId("save") : qsTrId("addProxy")
            onClicked: root.save()
        }
    ]
}

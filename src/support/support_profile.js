// Tells the chat who writes.
function tellSupportProfile(profile) {
  window.tarsilSupportProfile = profile;
  if (window.tarsilSupportBound !== true || !window.$crisp) return;
  if (profile.email) $crisp.push(["set", "user:email", [profile.email]]);
  $crisp.push(["set", "session:data", [Object.entries(profile.data)]]);

  if (window.tarsilSupportSummaryListener) return;
  window.tarsilSupportSummaryListener = true;

  // The summary follows the user's first own message, once in a conversation. It comes back as a message too.
  let attempt = null;
  let isSent = false;

  const present = () => window.tarsilSupportProfile;
  const session = () => $crisp.get("session:identifier");
  const isBound = () => window.tarsilSupportBound === true && present().data.logged_in === true;
  const mayFollow = () => isBound() && !isSent && typeof present().summary === "string"
    && present().summary.trim() !== "" && ![true, "true"].includes($crisp.get("session:data", "support_summary_sent"));
  const isSameUser = ({ session: former, email }) => isBound() && session() === former && present().email === email;

  function isWritten({ from, type, content }) {
    if (from !== "user") return false;
    if (type === "text") return typeof content === "string" && content.trim() !== "";
    return typeof content === "object" && content !== null && Object.keys(content).length > 0;
  }

  function confirm(sent) {
    attempt = null;
    if (!isSameUser(sent)) return;
    isSent = true;
    $crisp.push(["set", "session:data", [[["support_summary_sent", true]]]]);
    TarsilSupportReady.postMessage("summary_sent");
  }

  function send(next) {
    if (attempt !== next) return;
    if (!mayFollow() || !isSameUser(next)) {
      attempt = null;
      return;
    }
    next.text = present().summary;
    try {
      $crisp.push(["do", "message:send", ["text", next.text]]);
    } catch (failure) {
      attempt = null;
      TarsilSupportReady.postMessage("summary_failed");
    }
  }

  $crisp.push(["on", "message:sent", message => {
    if (!isWritten(message)) return;
    if (attempt?.text && message.type === "text" && message.content === attempt.text) return confirm(attempt);
    if (attempt || !mayFollow() || typeof session() !== "string" || session() === "") return;
    const next = attempt = { session: session(), email: present().email, text: null };
    setTimeout(() => send(next));  // once the chat is done with the user's message
  }]);
}

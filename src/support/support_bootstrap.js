// Waits for the chat to begin, and tells the program once it knows which conversation the page belongs to.
function bindSupportChat() {
  if (window.tarsilSupportStarted) return;
  window.tarsilSupportStarted = true;
  window.tarsilSupportBound = false;
  const start = Date.now();

  function markReady() {
    const session = $crisp.get("session:identifier");
    if (window.tarsilSupportBound || typeof session !== "string" || session === "") return;
    window.tarsilSupportSessionId = session;
    window.tarsilSupportBound = true;
    TarsilSupportReady.postMessage("ready");
  }

  const timer = setInterval(() => {
    const isLate = Date.now() - start > 45000;
    const isThere = typeof window.$crisp?.get === "function";
    if (isLate || isThere) clearInterval(timer);
    if (isLate || !isThere) return;
    $crisp.push(["on", "session:loaded", markReady]);
    markReady();
  }, 50);
}

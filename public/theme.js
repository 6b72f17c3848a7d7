// Runs before anything is shown: whoever likes it dark sees no flash of light. The page keeps the
// author's theme for the next time (useAuthorPreferences.ts).
document.documentElement.dataset.theme = localStorage.getItem("displayTheme") ?? "default";

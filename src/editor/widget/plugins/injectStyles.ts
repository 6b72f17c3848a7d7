/** Puts a style sheet into the page, in place of an earlier one. Gives back what removes it. */
export function injectStyles(pluginId: string, css: string): () => void {
  const id = `plugin-styles-${pluginId}`;
  const remove = () => document.getElementById(id)?.remove();
  remove();
  const element = document.createElement("style");
  element.id = id;
  element.textContent = css;
  document.head.append(element);
  return remove;
}

const isFont = (node: Node | undefined): node is HTMLFontElement => node?.nodeName === 'FONT';

/**
 * The texts that went, by what came in their place or was put behind them first, or else by what stood before them: one
 * <font> may stand for several neighbours.
 */
function textsBehind(changes: MutationRecord[]) {
  const behind = new Map<Node, Node[]>();
  const at = (node: Node) => behind.get(node) ?? [];
  let newest: Node | undefined;
  for (const { addedNodes, removedNodes, previousSibling, nextSibling } of changes) {
    newest = addedNodes[0] ?? newest;
    const place = addedNodes[0] ?? (nextSibling === newest ? nextSibling : previousSibling);
    const texts = [...removedNodes].filter((node) => node instanceof Text);
    if (place) behind.set(place, [...at(place), ...texts.flatMap((text) => [text, ...at(text)])]);
  }
  return behind;
}

/**
 * A browser that translates the page takes our texts out and puts elements of its own in their place. React goes on
 * writing into the texts, and would take the whole screen down where it misses one beside what it adds or removes. So
 * each that it touches first takes its place back, and the browser then translates what it says.
 */
export function surviveTranslation() {
  const takenOut = new WeakMap<Node, { font: HTMLFontElement; texts: Node[] }>();
  function comeBack(node: Node | null) {
    const out = node && takenOut.get(node);
    if (out?.font.parentNode) out.font.replaceWith(...out.texts);
  }
  const observer = new MutationObserver((changes) => {
    for (const { target } of changes) comeBack(target);
    for (const [font, texts] of textsBehind(changes))
      if (isFont(font))
        for (const text of texts) {
          takenOut.set(text, { font, texts });
          observer.observe(text, { characterData: true });
        }
  });
  observer.observe(document, { childList: true, subtree: true });

  const { insertBefore, removeChild } = Node.prototype;
  Node.prototype.insertBefore = function <Added extends Node>(this: Node, added: Added, before: Node | null) {
    comeBack(before);
    return insertBefore.call(this, added, before?.parentNode === this ? before : null) as Added;
  };
  Node.prototype.removeChild = function <Removed extends Node>(this: Node, removed: Removed) {
    comeBack(removed);
    return removed.parentNode === this ? (removeChild.call(this, removed) as Removed) : removed;
  };
}

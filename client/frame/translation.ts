/**
 * A browser that translates the page puts elements of its own in place of our texts. React still looks for these beside
 * what it adds or removes, and would take the whole screen down with its error.
 */
export function surviveTranslation() {
  const { insertBefore, removeChild } = Node.prototype;
  Node.prototype.insertBefore = function <Added extends Node>(this: Node, added: Added, before: Node | null) {
    return insertBefore.call(this, added, before?.parentNode === this ? before : null) as Added;
  };
  Node.prototype.removeChild = function <Removed extends Node>(this: Node, removed: Removed) {
    return removed.parentNode === this ? (removeChild.call(this, removed) as Removed) : removed;
  };
}

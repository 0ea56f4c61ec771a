/** Runs a task again and again while somebody can see the page. Gives back what ends that. */
export function everyWhileVisible(milliseconds: number, task: () => void): () => void {
  const timer = setInterval(() => {
    if (!document.hidden) task();
  }, milliseconds);
  return () => clearInterval(timer);
}

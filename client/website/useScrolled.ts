import { useEffect, useState } from 'react';

/** How far the page has been scrolled: past its very top, and so far that the way back is long. */
export function useScrolled() {
  const [state, setState] = useState({ solid: false, far: false });
  useEffect(() => {
    const read = () => {
      const solid = window.scrollY > 12;
      const far = window.scrollY > 700;
      setState((before) => (before.solid === solid && before.far === far ? before : { solid, far }));
    };
    read();
    window.addEventListener('scroll', read, { passive: true });
    return () => window.removeEventListener('scroll', read);
  }, []);
  return state;
}

/**
 * Keeps the simulators' page current without reloading it. refresh fetches the page again on a
 * timer, on typing and after a form is sent, and copies over the lists that differ.
 */
const search = document.querySelector('[name=about]');
const notice = document.querySelector('#notice');

// Only the lists are replaced, so whatever is being typed or chosen stays.
async function refresh() {
  try {
    const response = await fetch(`/?about=${encodeURIComponent(search.value)}`);
    const fresh = new DOMParser().parseFromString(await response.text(), 'text/html');
    for (const list of fresh.querySelectorAll('[data-live]')) {
      const shown = document.getElementById(list.id);
      if (shown.innerHTML === list.innerHTML) continue;
      // Replacing the list destroys the focused element, so its id is noted and the focus goes to
      // its successor, if there is one.
      const focused = shown.contains(document.activeElement) ? document.activeElement.id : '';
      shown.innerHTML = list.innerHTML;
      if (focused) document.getElementById(focused)?.focus();
    }
    // Clears only the notice set below, which marks itself in data-away; a form's error message
    // stays.
    if (notice.dataset.away) notice.textContent = notice.dataset.away = '';
  } catch {
    notice.textContent = notice.dataset.away =
      'The outside world has stopped. This page shows its last state.';
  }
}

document.addEventListener('submit', async (event) => {
  event.preventDefault();
  const form = event.target;
  // A field named "method" or "action" would hide the form's property of that name.
  if (form.getAttribute('method') === 'post') {
    // Passing the submitter adds the pressed button's own name and value, which Undo relies on.
    const body = new URLSearchParams(new FormData(form, event.submitter));
    const response = await fetch(form.getAttribute('action'), { method: 'POST', body }).catch(
      () => undefined,
    );
    const answer = await response?.json();
    notice.textContent = answer?.error ?? '';
  }
  refresh();
});

search.addEventListener('input', refresh);
setInterval(() => document.hidden || refresh(), 1500);

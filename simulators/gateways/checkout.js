// Razorpay's checkout in small: a window over the merchant's page with three buttons.
(() => {
  // document.currentScript is set only while the script itself runs, so the address is worked out
  // here and not in open(). Loaded from /razorpay/checkout.js, it becomes /razorpay/checkout on
  // the script's own host, whatever page the window stands on.
  const press = new URL('checkout', document.currentScript.src);
  const BUTTON = 'min-height:44px;border:1px solid #768b89;border-radius:12px;font:inherit;cursor:pointer;';

  function element(tag, style, text = '') {
    const made = document.createElement(tag);
    made.style.cssText = style;
    made.textContent = text;
    return made;
  }

  // Submitting a form makes the browser itself go to the address with the fields as a POST, which
  // fetch would not do. The form must be in the document first, or submit() does nothing.
  function post(address, fields) {
    const form = Object.assign(document.createElement('form'), { method: 'post', action: address });
    for (const [name, value] of Object.entries(fields))
      form.append(Object.assign(document.createElement('input'), { type: 'hidden', name, value }));
    document.body.append(form);
    form.submit();
  }

  window.Razorpay = class {
    constructor(options) {
      this.options = options;
    }

    /**
     * Takes the page's event listeners and drops them, so that a page which calls on() does not
     * break.
     */
    on() {}

    open() {
      const { key, order_id, amount, name, description, redirect, callback_url, handler, modal } =
        this.options;
      const frame = element(
        'dialog',
        `position:fixed;inset:0;margin:auto;width:min(340px,90vw);box-sizing:border-box;padding:24px;border:0;
         border-radius:18px;display:grid;gap:10px;background:#fff;color:#0b1f1d;font:16px/1.4 system-ui,sans-serif;
         box-shadow:0 0 0 100vmax #0008`,
      );
      const notice = element('p', 'margin:0;color:#b42318');
      const button = (label, look, act) =>
        Object.assign(element('button', BUTTON + look, label), { type: 'button', onclick: act });

      // A server that cannot be reached gives {}, which has no result and so counts as not paid,
      // with the general message. After a failure the window stays open, and the payer can press
      // again.
      const pay = async (choice) => {
        const body = new URLSearchParams({ key, order: order_id, ...choice });
        const said = await fetch(press, { method: 'POST', body }).then(
          (response) => response.json(),
          () => ({}),
        );
        if (said.result !== 'paid') {
          notice.textContent = said.error?.description ?? 'The payment failed. You can try again.';
          return;
        }
        const proof = {
          razorpay_order_id: order_id,
          razorpay_payment_id: said.payment_id,
          razorpay_signature: said.signature,
        };
        frame.remove();
        if (redirect) post(callback_url, proof);
        else handler(proof);
      };
      const dismiss = () => {
        frame.remove();
        modal?.ondismiss?.();
      };

      const plain = 'background:#fff;color:inherit';
      frame.setAttribute('aria-label', 'Razorpay');
      notice.setAttribute('role', 'alert');
      // Escape fires cancel on a modal dialog, so it ends as Close does and the page's ondismiss
      // runs.
      frame.oncancel = dismiss;
      // The amount comes in paise: 49900 is shown as ₹499.00.
      frame.append(
        element('b', '', [name, description].filter(Boolean).join(' · ')),
        element('p', 'margin:0;font-size:31px;font-weight:700', `₹${(amount / 100).toFixed(2)}`),
        element('p', 'margin:0;color:#48605d;font-size:14px', 'A simulated checkout. Nothing here is real.'),
        notice,
        button('Pay by UPI', 'background:#1d4ed8;color:#fff', () => pay({ method: 'upi' })),
        button('Pay by card', plain, () => pay({ method: 'card' })),
        button('Fail', plain, () => pay({ result: 'failed' })),
        button('Close', `${plain};border:0`, dismiss),
      );
      // showModal() throws for a dialog that is not in the document, so it is appended first.
      document.body.append(frame);
      frame.showModal();
    }
  };
})();

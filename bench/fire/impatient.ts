// Loaded into a service before itself: it gives up waiting for outside companies as always, only sooner.

const TIMES_SOONER = 4;

const { timeout } = AbortSignal;
AbortSignal.timeout = (milliseconds) => timeout.call(AbortSignal, milliseconds / TIMES_SOONER);

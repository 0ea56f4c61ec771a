export type Position = { latitude: string; longitude: string };

/** Where the device is. Pay2New wants it with every activation, scan and QR. */
export const currentLocation = (): Promise<Position> =>
  new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('This device cannot share its location.'));
    const refuse = () => reject(new Error('Please allow the location permission, then try again.'));
    navigator.geolocation.getCurrentPosition(
      ({ coords }) =>
        resolve({ latitude: coords.latitude.toFixed(6), longitude: coords.longitude.toFixed(6) }),
      refuse,
      // A shop stays where it is, and its next customer should not wait for the satellites.
      { enableHighAccuracy: true, timeout: 20_000, maximumAge: 300_000 },
    );
    // That time begins with the permission, and a question that somebody taps away is never answered.
    setTimeout(refuse, 45_000);
  });

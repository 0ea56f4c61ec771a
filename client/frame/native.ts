// The phone app is a web view whose shell offers plugins to the page. This is the one place that knows how it does.

type Shell = {
  isNativePlatform?: () => boolean;
  getPlatform?: () => string;
  Plugins?: Record<string, unknown>;
};

const shell = (globalThis as { Capacitor?: Shell }).Capacitor;

/** True inside the phone app. */
export const inNativeShell = shell?.isNativePlatform?.() === true;

/** A shell that does not name its platform is ours, which is made for Android. */
export const inAndroidApp = inNativeShell && (shell?.getPlatform?.() ?? 'android') === 'android';

type Sharing = { title: string; text?: string; url?: string; dialogTitle: string };

/** The plugins of the shell, as far as we use them. */
export type Plugins = {
  App: { addListener(event: 'backButton', listener: () => void): unknown; exitApp(): Promise<void> };
  Browser: { open(page: { url: string }): Promise<void> };
  Clipboard: { write(content: { string: string }): Promise<void> };
  Filesystem: {
    writeFile(file: {
      path: string;
      data: string;
      directory: 'CACHE' | 'DOCUMENTS';
      recursive: boolean;
    }): Promise<{ uri: string }>;
  };
  Share: { share(what: Sharing): Promise<unknown> };
};

/** A plugin by its name. An older phone app may lack it: then this fails with the code that the shell uses too. */
export function nativePlugin<Name extends keyof Plugins>(name: Name): Plugins[Name];
export function nativePlugin<Plugin>(name: string): Plugin;
export function nativePlugin(name: string) {
  const plugin = inNativeShell ? shell?.Plugins?.[name] : undefined;
  if (!plugin) throw Object.assign(new Error(`The app has no ${name}`), { code: 'UNIMPLEMENTED' });
  return plugin;
}

/** Opens an outside page over the app; the person comes back by closing it. */
export async function openInAppBrowser(url: string): Promise<void> {
  await nativePlugin('Browser').open({ url });
}

/** True in the phone app and in the web app started from the home screen. */
export function isInstalledApp(): boolean {
  try {
    return (
      inNativeShell ||
      matchMedia('(display-mode: standalone), (display-mode: fullscreen)').matches ||
      (navigator as { standalone?: boolean }).standalone === true
    );
  } catch {
    return false;
  }
}

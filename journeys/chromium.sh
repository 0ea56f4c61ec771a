#!/bin/sh
# Chromium without the pages that it opens for its own window, which is never shown here: they took a third of the work.
# Only the last --disable-features counts, so these names join the driver's own.
unseen=WebUIOmniboxPopup,WebUIOmniboxAimPopup,WebUIOmniboxFullPopup,PreloadTopChromeWebUI,SpareRendererForSitePerProcess

for option; do
  shift
  case $option in --disable-features=*) option=$option,$unseen ;; esac
  set -- "$@" "$option"
done
exec chromium "$@"

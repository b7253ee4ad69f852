// The browsers that can show the window, the preferred first.

/** By their names on PATH. */
export const LINUX_BROWSERS = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
  'brave-browser',
]

/** By their names among the applications. */
export const MACOS_BROWSERS = ['Google Chrome', 'Chromium', 'Microsoft Edge', 'Brave Browser']

/** By their places below the folders for programs. */
export const WINDOWS_BROWSERS = [
  'Google\\Chrome\\Application\\chrome.exe',
  'Microsoft\\Edge\\Application\\msedge.exe',
  'BraveSoftware\\Brave-Browser\\Application\\brave.exe',
]

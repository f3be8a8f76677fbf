// Hands the whole runtime to the page, so that tests can drive it from there.
desktopShell.exposeInPage('shell', {
  ...desktopShell,
  group: { member: 'original' },
  version: desktopShell.sendSynchronously('version'),
})

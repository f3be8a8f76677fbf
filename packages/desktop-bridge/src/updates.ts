export type DesktopAppUpdate =
  | { stage: 'up-to-date' }
  | { stage: 'checking' }
  | {
      stage: 'downloading'
      version: string
      fraction: number
      downloadedBytes: number
      totalBytes: number
      /** The running version is below the published minimum. */
      isRequired: boolean
      /** The update installs and restarts the application the moment its download ends. */
      isInstalledOnArrival: boolean
    }
  | { stage: 'ready'; version: string; isRequired: boolean }
  | { stage: 'installing'; version: string }
  | { stage: 'failed' }

export type DesktopUpdateRestart =
  | { kind: 'restarting' }
  | { kind: 'refused'; reason: 'nothing-to-install' | 'export-in-progress' }

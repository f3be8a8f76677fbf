import { useCallback } from 'react'

import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { downloadFile, fileNameFromUrl } from '../../foundation/file-downloads/index.ts'
import { saveHostedFileToDownloads } from './save-to-downloads.ts'
import { downloadFileName } from './video-file-name.ts'

/** Ends with the last byte on the desktop, and never rejects there. */
export type DownloadFile = (url: string, name?: string) => Promise<void>

/** Starts a download that outlives its screen: into Downloads on the desktop, else the browser's. */
export function useDownloadFile(): DownloadFile {
  const desktopApp = useDesktopApp()
  return useCallback(
    async (url, name) => {
      if (!desktopApp.isDesktopApp) return void downloadFile(url, name)
      const fileName = downloadFileName(name, fileNameFromUrl(url))
      await saveHostedFileToDownloads({ url, fileName, exportFiles: desktopApp.exportFiles })
    },
    [desktopApp],
  )
}

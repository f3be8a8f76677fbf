import { useCallback } from 'react'

import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { downloadFile, fileNameFromUrl } from '../../foundation/file-downloads/index.ts'
import { saveHostedFileToDownloads } from './save-to-downloads.ts'
import { downloadFileName } from './video-file-name.ts'

export type DownloadFile = (url: string, name?: string) => void

/** Starts a download that outlives its screen: into Downloads on the desktop, else the browser's. */
export function useDownloadFile(): DownloadFile {
  const desktopApp = useDesktopApp()
  return useCallback(
    (url, name) => {
      if (!desktopApp.isDesktopApp) return void downloadFile(url, name)
      const fileName = downloadFileName(name, fileNameFromUrl(url))
      void saveHostedFileToDownloads({ url, fileName, exportFiles: desktopApp.exportFiles })
    },
    [desktopApp],
  )
}

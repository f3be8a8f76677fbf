import { useCallback } from 'react'

import { useDesktopApp } from '../../foundation/desktop-app/index.ts'
import { downloadFile, fileNameFromUrl } from '../../foundation/file-downloads/index.ts'
import { saveHostedFileToDownloads } from './save-to-downloads.ts'
import { videoFileNameOf } from './video-file-name.ts'

const EXTENSION = /\.[a-z0-9]{2,4}$/i

export type DownloadFile = (url: string, name?: string) => void

/** Starts a download that outlives its screen: into Downloads on the desktop, else the browser's. */
export function useDownloadFile(): DownloadFile {
  const desktopApp = useDesktopApp()
  return useCallback(
    (url, name) => {
      if (!desktopApp.isDesktopApp) return void downloadFile(url, name)
      const fileName = downloadFileName(name || fileNameFromUrl(url), url)
      void saveHostedFileToDownloads({ url, fileName, exportFiles: desktopApp.exportFiles })
    },
    [desktopApp],
  )
}

function downloadFileName(name: string, url: string): string {
  const extension = EXTENSION.exec(name) ?? EXTENSION.exec(fileNameFromUrl(url))
  return videoFileNameOf(name.replace(EXTENSION, ''), extension?.[0])
}

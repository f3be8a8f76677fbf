export type DownloadProgress = { fraction: number; downloadedBytes: number; totalBytes: number }

export type UpdaterListener = {
  onUpdateFound(version: string): void
  onNoUpdate(): void
  onDownloadProgress(progress: DownloadProgress): void
  onDownloaded(version: string): void
  onError(error: unknown): void
}

/** Looks for a newer release and fetches it on request only; a fetched one installs on quitting. */
export type Updater = {
  listen(listener: UpdaterListener): void
  check(): Promise<void>
  download(): Promise<void>
  installAndRestart(): void
}

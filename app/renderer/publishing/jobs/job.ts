import type { QueryClient } from '@tanstack/react-query'

import type { DownloadFile } from '../../features/downloads/index.ts'
import type { Domain } from '../../foundation/api/index.ts'
import type { MayUseCopies, SendUsedFiles } from '../renders/index.ts'

export type JobContext = {
  userId: string
  domain: Domain
  cache: QueryClient
  downloadFile: DownloadFile
  isDesktopApp: boolean
  sendUsedFiles: SendUsedFiles
  mayUseCopies: MayUseCopies
  /** Aborts when the person signs out. */
  signal: AbortSignal
}

export type RunJob = <Outcome>(job: (context: JobContext) => Promise<Outcome>) => Promise<Outcome>

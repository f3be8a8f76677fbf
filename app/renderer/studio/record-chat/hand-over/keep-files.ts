import type { DesktopMediaBridge } from '@kavrix/desktop-bridge'

import type { AttachmentTrace } from '../../../features/attachments/index.ts'
import type { DesktopApp } from '../../../foundation/desktop-app/index.ts'
import { reportError } from '../../../foundation/error-reporting/index.ts'

async function keepFile(file: File, library: DesktopMediaBridge): Promise<AttachmentTrace> {
  const trace = { source: 'file', title: file.name, link: null } as const
  const [mark] = await library.mark([file])
  if (mark) return { ...trace, mark, hash: null }
  // A take exists in the page alone.
  return { ...trace, hash: (await library.saveRecording(file)).hash }
}

/**
 * What leads back to each file after the page has ended; takes are written to disk for it. Nothing
 * leads to one that cannot be kept, which is no reason not to upload it.
 */
export async function keepFiles(
  files: readonly File[],
  desktopApp: DesktopApp,
): Promise<(AttachmentTrace | undefined)[]> {
  const traces: (AttachmentTrace | undefined)[] = []
  // Recordings are large: one after the other.
  for (const file of files) {
    const keeping = desktopApp.isDesktopApp ? keepFile(file, desktopApp.media) : undefined
    traces.push(
      await keeping?.catch((error: unknown) => {
        reportError({ error, level: 'warning', tags: { studio: 'keep-take' } })
        return undefined
      }),
    )
  }
  return traces
}

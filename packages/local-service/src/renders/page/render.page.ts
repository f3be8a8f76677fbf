import { readEditorDocument } from '@kavrix/editor-document'
import { MissingMediaError } from '@kavrix/engine'
import { exportProject, type ExportProgress, type OutputSink } from '@kavrix/engine-export'
import { configureEngine, configureTrace, engineConfiguration } from '@kavrix/engine/configuration'
import { registerKomikaAxis } from '@kavrix/engine/fonts'
import { openProjectMedia } from '@kavrix/engine/session'

import type { RenderEnd, RenderOrder } from '../render-order.ts'

async function send(path: string, body: BodyInit): Promise<void> {
  const response = await fetch(path, { method: 'POST', body })
  if (!response.ok) throw new Error(`The service answered ${response.status} to ${path}`)
}

function createServiceSink(): OutputSink {
  let writes = Promise.resolve()
  return {
    write(bytes, position) {
      const piece = new Blob([bytes.slice()])
      return (writes = writes.then(() => send(`video?position=${position}`, piece)))
    },
    close: () => writes.then(() => ({ closed: true })),
  }
}

/** One report at a time: those that come meanwhile are left out. */
function createProgressReporter(): (progress: ExportProgress) => void {
  let isSending = false
  return ({ encodedFrames, totalFrames }) => {
    if (isSending) return
    isSending = true
    void send('progress', JSON.stringify({ progress: encodedFrames / totalFrames }))
      .catch(() => undefined)
      .finally(() => (isSending = false))
  }
}

async function render(): Promise<void> {
  const order = (await (await fetch('order')).json()) as RenderOrder
  const { staticAssetsBase, fontStylesheetBase, mediaUrls, frameRate } = order
  configureTrace({ mode: 'prod' })
  configureEngine({ ...engineConfiguration, staticAssetsBase, fontStylesheetBase })
  registerKomikaAxis()
  const document = readEditorDocument(order.document)
  const { media, missingMedia } = await openProjectMedia(document.media, ({ id }) =>
    Object.hasOwn(mediaUrls, id)
      ? { url: mediaUrls[id]! }
      : { missing: `${id} is not in the user's storage`, code: 'unresolved-media' },
  )
  const { error } = await exportProject(
    { project: document.project, media, missingMedia },
    { frameRate, audio: 'mix', sink: createServiceSink(), onProgress: createProgressReporter() },
  )
  if (error) throw error
}

const failureOf = (error: unknown): RenderEnd => ({
  failure: error instanceof Error ? error.message : String(error),
  ...(error instanceof MissingMediaError && {
    missingMediaIds: error.uses.map(({ assetId }) => assetId),
  }),
})

await send('end', JSON.stringify(await render().then(() => ({}), failureOf)))

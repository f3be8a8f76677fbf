/*
 * Runs in a browser page and turns one order into PNG frames. The sample's media are opened into a
 * map that the test host, later imports and the export share. The preset is applied through the
 * host and answers with the moments to draw, which the engine then exports as raw pixels. These
 * are averaged if an exposure is asked for, and encoded. The entry point goes onto the global
 * object, so that it can be called by name from outside the module.
 */
import type { MediaReference } from '@kavrix/editor-document'
import type { OpenedMedia } from '@kavrix/engine'
import { exportProjectFrames, type RawFrame } from '@kavrix/engine-export'
import { configureEngine } from '@kavrix/engine/configuration'
import { registerKomikaAxis } from '@kavrix/engine/fonts'
import { openProjectMedia } from '@kavrix/engine/session'

import type { EditorHost } from '../../app/renderer/editor/host/index.ts'
import { createMediaResolver } from '../../app/renderer/editor/media-resolution/index.ts'
import { createTestHost } from '../../app/renderer/editor/testing/index.ts'
import { type DrawnPreview, PREVIEW_FRAME_RATE, type PreviewOrder } from './preview-order.ts'
import { sampleMediaOf, SAMPLES } from './sample-projects.page.ts'

const frameAt = (seconds: number): number => Math.round(seconds * PREVIEW_FRAME_RATE)

/**
 * The part after the comma of the data URL is the bare Base64 text.
 */
function pngOf({ bytes, width, height }: RawFrame): string {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pixels = new ImageData(new Uint8ClampedArray(bytes), width, height)
  canvas.getContext('2d', { willReadFrequently: true })!.putImageData(pixels, 0, 0)
  return canvas.toDataURL('image/png').split(',')[1]!
}

/** As a camera sees them while its shutter is open. */
function exposureOf(frames: RawFrame[]): RawFrame {
  // Each byte, alpha included, becomes the mean of the bytes at the same place in all frames,
  // which must therefore be equal in size.
  const bytes = frames[0]!.bytes.map((_, at) => {
    const sum = frames.reduce((total, frame) => total + frame.bytes[at]!, 0)
    return Math.round(sum / frames.length)
  })
  return { ...frames[0]!, bytes }
}

async function open(references: MediaReference[], opened: Map<string, OpenedMedia>) {
  const lookUp = await createMediaResolver(async () => ({}))(references, {})
  const { media, errors } = await openProjectMedia(references, lookUp, {})
  // A single file that fails to open stops the whole drawing, rather than giving a preview with a
  // gap in it.
  if (errors.length > 0) throw new Error(errors.map(({ message }) => message).join('; '))
  for (const [id, asset] of media) opened.set(id, asset)
}

async function drawPreview(order: PreviewOrder): Promise<DrawnPreview> {
  const { kind, item, service } = order
  configureEngine({
    staticAssetsBase: `${service}/kavrix-static`,
    fontStylesheetBase: `${service}/web-fonts`,
    legacyPlaceholderUrl: `${service}/images/placeholder.png`,
  })
  registerKomikaAxis()
  const [media, opened] = [sampleMediaOf(order), new Map<string, OpenedMedia>()]
  await open(media, opened)
  const editor = createTestHost(SAMPLES[kind].project, { media, opened })
  // Opens the file before the editor registers it, so that the export finds its content in the
  // shared map.
  const importMedia = async (reference: MediaReference): Promise<string> => {
    await open([reference], opened)
    return editor.getHost().media.import(reference)
  }
  const host: EditorHost = {
    ...editor.getHost(),
    media: { ...editor.getHost().media, import: importMedia },
  }
  const { still, exposure = 0, span } = await SAMPLES[kind].apply(host, item)

  // At 20 frames a second, a span of 0.3 to 1.8 starts at frame 6 and has 30 frames, the end not
  // included; a still at 0.9 is frame 18, so its index is 12. Without a span, an exposure of 0.8
  // takes 17 frames, and none takes one.
  const startFrame = frameAt(span?.[0] ?? still)
  const frameCount = span ? frameAt(span[1]) - startFrame : 1 + frameAt(exposure)
  const drawn: RawFrame[] = []
  // The next frame is read into the same bytes.
  const onFrame = (frame: RawFrame) => drawn.push({ ...frame, bytes: frame.bytes.slice() })
  const { error } = await exportProjectFrames(
    { project: editor.getHost().project, media: opened, missingMedia: new Map() },
    { startFrame, frameCount, format: 'rgba', onFrame },
  )
  if (error) throw error
  const frames = (exposure > 0 ? [exposureOf(drawn)] : drawn).map(pngOf)
  return { frames, stillIndex: frameAt(still) - startFrame }
}

Object.assign(globalThis, { drawPreview })

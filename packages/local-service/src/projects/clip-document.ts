import type { StoredMedia } from '../media/media-record.ts'
import type { SpokenWord } from '../media/transcripts.ts'

export type Aspect = '9:16' | '16:9' | '1:1'

export type Cut = {
  title: string
  startMs: number
  endMs: number
  aspect: Aspect
}

const TICKS_PER_MS = 705_600
const FRAME_RATE = 30
const FRAME_TICKS = (1_000 * TICKS_PER_MS) / FRAME_RATE
const TITLE_MS = 2_500

export const DISPLAY_SIZES: Record<Aspect, { width: number; height: number }> = {
  '9:16': { width: 1080, height: 1920 },
  '16:9': { width: 1920, height: 1080 },
  '1:1': { width: 1080, height: 1080 },
}

/** An editor document that shows one stretch of a video, with its title and its words. */
export function clipDocumentOf(media: StoredMedia, cut: Cut, words: SpokenWord[]): object {
  const display = DISPLAY_SIZES[cut.aspect]
  const source = {
    type: 'media-storage',
    contentHash: media.contentHash ?? media.mediaId,
    url: `gs://${media.playback ?? media.source}`,
  }
  return {
    format: 'kavrix-editor',
    version: 1,
    project: {
      display: { ...display, backgroundColor: '#000000' },
      captions: words.length > 0 ? captionsOf(media, words) : undefined,
      timeline: {
        fps: FRAME_RATE,
        mainLayerId: 'main',
        layers: [
          { id: 'main', clips: [videoClipOf(media, cut, words.length > 0)] },
          { id: 'titles', clips: [titleClipOf(cut)] },
        ],
      },
    },
    media: [{ id: media.mediaId, kind: 'video', name: media.name ?? media.fileName, source }],
  }
}

function videoClipOf(media: StoredMedia, cut: Cut, isCaptioned: boolean) {
  return {
    kind: 'video',
    id: 'cut',
    startTicks: 0,
    durationTicks: Math.max(FRAME_TICKS, onFrameGrid(cut.endMs - cut.startMs)),
    contentInTicks: onFrameGrid(cut.startMs),
    wrap: 'clamp',
    transform: coveringTransformOf(media, cut.aspect),
    video: { assetId: media.mediaId },
    audio: media.hasAudio ? { assetId: media.mediaId } : undefined,
    captioned: isCaptioned ? {} : undefined,
  }
}

/** The whole picture, just large enough to leave nothing of the frame empty. */
function coveringTransformOf({ width, height }: StoredMedia, aspect: Aspect) {
  const frame = DISPLAY_SIZES[aspect]
  const source = { width: width || frame.width, height: height || frame.height }
  const scale = Math.max(frame.width / source.width, frame.height / source.height)
  return {
    x: frame.width / 2,
    y: frame.height / 2,
    width: source.width * scale,
    height: source.height * scale,
  }
}

function titleClipOf({ title, startMs, endMs, aspect }: Cut) {
  const { width, height } = DISPLAY_SIZES[aspect]
  const style = {
    fill: '#ffffff',
    fontFamily: 'Archivo Black',
    fontSize: Math.round(Math.min(width, height) / 14),
    shadow: {
      color: '#000000',
      opacity: 0.4,
      angle: Math.PI / 2,
      distance: 4,
      blur: 12,
      strength: 1,
    },
  }
  return {
    kind: 'text',
    id: 'title',
    startTicks: 0,
    durationTicks: Math.max(FRAME_TICKS, onFrameGrid(Math.min(TITLE_MS, endMs - startMs))),
    contentInTicks: 0,
    transform: { x: width / 2, y: height * 0.16, width: width * 0.84, height: height * 0.16 },
    sizing: { mode: 'bounds' },
    text: {
      value: title,
      style: { ...style, align: 'center', wrap: { width: width * 0.84 } },
      // A run draws only the effects that it names itself.
      runs: title === '' ? [] : [{ start: 0, end: title.length, style }],
    },
  }
}

const captionsOf = (media: StoredMedia, words: SpokenWord[]) => ({
  style: { fill: '#ffffff', fontFamily: 'Archivo Black', fontSize: 64, align: 'center' },
  activeWord: { fill: '#ffd60a' },
  layout: {
    maxLines: 2,
    maxWordsPerLine: 4,
    maxWidth: 0.84,
    breakOnSilenceTicks: 400 * TICKS_PER_MS,
  },
  placement: { x: 0.5, y: 0.74 },
  locale: 'en',
  transcripts: {
    [media.mediaId]: words.map(({ text, start, end }) => ({
      text,
      startTicks: start * TICKS_PER_MS,
      endTicks: end * TICKS_PER_MS,
    })),
  },
})

const onFrameGrid = (milliseconds: number): number =>
  Math.round((milliseconds * TICKS_PER_MS) / FRAME_TICKS) * FRAME_TICKS

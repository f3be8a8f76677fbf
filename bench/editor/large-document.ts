import {
  type CaptionWord,
  type Composition,
  type EditorDocument,
  TICKS_PER_SECOND,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'

export const MAIN_ITEMS = 4000
export const TEXT_ITEMS = 1000
export const WORDS = 20_000

const transform = { x: 540, y: 960, width: 1080, height: 1920 }

export function videoClip(index: number): VideoClip {
  return {
    kind: 'video',
    id: `clip-${index}`,
    startTicks: index * TICKS_PER_SECOND,
    durationTicks: TICKS_PER_SECOND,
    contentInTicks: index * 2 * TICKS_PER_SECOND,
    transform,
    crop: { left: 0.1, top: 0, right: 0.1, bottom: 0 },
    wrap: 'clamp',
    preservePitch: true,
    video: { assetId: `film-${index % 20}` },
    audio: { assetId: `film-${index % 20}`, gain: 0.8 },
    captioned: {},
  }
}

function textClip(index: number): TimelineItem {
  const style = { fontFamily: 'Arimo', fontSize: 48, fill: '#ffffff', fontWeight: '700' as const }
  return {
    kind: 'text',
    id: `text-${index}`,
    startTicks: index * 4 * TICKS_PER_SECOND,
    durationTicks: 2 * TICKS_PER_SECOND,
    contentInTicks: 0,
    transform,
    text: { value: 'Look at this', style, runs: [{ start: 0, end: 12, style }] },
    sizing: { mode: 'bounds' },
    animation: { opacity: [{ atTicks: 0, value: 0, easing: 'linear' }] },
  }
}

function words(assetIndex: number): CaptionWord[] {
  return Array.from({ length: WORDS / 20 }, (_, index) => ({
    text: `word${index}`,
    startTicks: (index * TICKS_PER_SECOND) / 2 + assetIndex,
    endTicks: ((index + 1) * TICKS_PER_SECOND) / 2,
  }))
}

/** With a share below 1, only the beginning of the project. */
export function largeDocument(share = 1, mediaOrigin = 'https://example.com'): EditorDocument {
  const assets = Array.from({ length: 20 }, (_, index) => `film-${index}`)
  const project: Composition = {
    display: { width: 1080, height: 1920, backgroundColor: '#000000' },
    captions: {
      style: { fontFamily: 'Arimo', fontSize: 60 },
      layout: { maxLines: 2, maxWordsPerLine: 4, maxWidth: 0.8, breakOnSilenceTicks: 0 },
      placement: { x: 0.5, y: 0.8 },
      transcripts: Object.fromEntries(assets.map((id, index) => [id, words(index)])),
    },
    timeline: {
      fps: 30,
      mainLayerId: 'main',
      layers: [
        {
          id: 'main',
          clips: Array.from({ length: MAIN_ITEMS * share }, (_, index) => videoClip(index)),
        },
        {
          id: 'texts',
          clips: Array.from({ length: TEXT_ITEMS * share }, (_, index) => textClip(index)),
        },
      ],
    },
  }
  const media = assets.map((id) => ({
    id,
    kind: 'video' as const,
    source: { type: 'url' as const, url: `${mediaOrigin}/${id}.mp4` },
  }))
  return { format: 'kavrix-editor', version: 1, project, media }
}

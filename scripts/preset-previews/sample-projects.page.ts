/*
 * Holds, for each kind of preset, a small project to show it on and the way to apply it with the
 * editor's own code. A caller builds a host from the project, passes it to the sample's apply with
 * the catalog item, and draws the moments that come back. The projects refer to their media as
 * day, night and film, the keys under which an order lists its sample addresses.
 */
import {
  allLayers,
  type Composition,
  type GroupChild,
  groupLocalBounds,
  mediaFromUrl,
  type MediaReference,
  setTransition,
  type TimelineItem,
} from '@kavrix/editor-document'
import { captions, group, image, project, seconds, video } from '@kavrix/editor-document/testing'
import { type CatalogItem, publicCaptionStyleOf } from '@kavrix/service-records'

import { captionStyleFromPreset } from '../../app/renderer/editor/captions/presets/index.ts'
import { applyCaptionStyle } from '../../app/renderer/editor/captions/settings/index.ts'
import { editOf, type EditorHost } from '../../app/renderer/editor/host/index.ts'
import { applyEffectPresetToClip } from '../../app/renderer/editor/panels/effects/effect-presets.ts'
import {
  effectPresetItemOf,
  transitionPresetItemOf,
} from '../../app/renderer/editor/panels/presets/preset-items.ts'
import { applyPresetEdit } from '../../app/renderer/editor/panels/text/animation/animation-edits.ts'
import { centreGroupAt } from '../../app/renderer/editor/panels/text/presets/animated-text.ts'
import {
  defaultTextClip,
  insertAnimatedText,
} from '../../app/renderer/editor/panels/text/presets/index.ts'
import {
  transitionFromPreset,
  transitionOverlayFromPreset,
} from '../../app/renderer/editor/panels/transitions/transition-presets.ts'
import { PREVIEW_FRAME_RATE, type PreviewKind, type PreviewOrder } from './preview-order.ts'

/**
 * In seconds. Without a span, only the still is drawn; an exposed one gathers all that moves from
 * then on.
 */
export type Moments = { still: number; exposure?: number; span?: [from: number, to: number] }

type Sample = {
  project: Composition
  /** Puts the preset in as its panel does. */
  apply: (host: EditorHost, item: CatalogItem) => Moments | Promise<Moments>
}

const TEXT_GROUND = '#2b2a3d'

/**
 * The id is set after the spread, so it wins over one that the reference may bring along, and
 * clips can name their media by the sample's key.
 */
export const sampleMediaOf = ({ samples }: PreviewOrder): MediaReference[] =>
  Object.entries(samples).map(([id, url]) => ({
    ...mediaFromUrl(url, id === 'film' ? 'video' : 'image', id),
    id,
  }))

/**
 * The timeline runs at the previews' own frame rate, so a frame number of the export means the
 * same moment in the project.
 */
function stageOf(width: number, height: number, clips: TimelineItem[] = []): Composition {
  const { timeline } = project({ main: clips })
  return {
    display: { width, height, backgroundColor: TEXT_GROUND },
    timeline: { ...timeline, fps: PREVIEW_FRAME_RATE },
  }
}

/**
 * Callers pass the side of their square display: 540 gives a picture of 540 by 540 placed at 270,
 * 270.
 */
const scene = (assetId: string, start: number, length: number, side: number) =>
  image(assetId, start, length, {
    image: { assetId },
    transform: { x: side / 2, y: side / 2, width: side, height: side },
  })

/**
 * The words last from 0 to 0.5, 0.5 to 1 and 1 to 3 seconds. The long last one covers the still at
 * second 2.
 */
const SPOKEN = ['Make', 'it', 'count'].map((text, index) => ({
  text,
  startTicks: seconds(index === 2 ? 1 : index * 0.5),
  endTicks: seconds(index === 2 ? 3 : (index + 1) * 0.5),
}))

const captionStyle: Sample = {
  project: {
    // The video only carries the words.
    ...stageOf(1080, 1920, [video('film', 0, 3, { opacity: 0, captioned: {} })]),
    captions: { ...captions({ film: SPOKEN }), placement: { x: 0.5, y: 0.5 } },
  },
  apply(host, item) {
    const style = captionStyleFromPreset(publicCaptionStyleOf(item), host.project)
    host.apply(editOf((current) => applyCaptionStyle(current, style, { kind: 'all' })))
    return { still: 2 }
  },
}

const TEXT_MOMENTS: Record<string, Moments> = {
  in: { still: 0.5, span: [0, 1.8] },
  out: { still: 4.7, span: [3.8, 5] },
  loop: { still: 0.4, span: [0, 3] },
}

/**
 * The default text clip is made for a given composition, so an empty stage of the same size has to
 * exist before the one that holds the clip.
 */
const TEXT_STAGE = stageOf(480, 480)
const WORDS = { id: 'words', value: 'Your\nstory', fontSize: 120, startTicks: 0 }

const textAnimation: Sample = {
  project: stageOf(480, 480, [defaultTextClip(TEXT_STAGE, WORDS)]),
  // The payload's phase picks the moments. A phase other than in, out or loop finds none, and the
  // drawing of that preset then fails.
  apply(host, { itemId, payload }) {
    host.apply(applyPresetEdit(WORDS.id, { id: itemId, data: payload }))
    return TEXT_MOMENTS[String(payload.phase)]!
  },
}

/** Titles are made for a display 1080 wide, which would take long to draw. */
function shrunkToTile(current: Composition): Composition {
  // The stage starts out empty, so the first clip is the title just inserted. A title that is a
  // single clip is wrapped in a group, and the rest handles groups only.
  const item = allLayers(current).flatMap(({ clips }) => clips)[0]!
  const whole = item.kind === 'group' ? item : group('whole', 0, [item as GroupChild])
  const { width, height } = groupLocalBounds(whole)
  // The longer side comes to at most 256 of the display's 300. A title 1080 wide is scaled by
  // about 0.237, while one 600 wide would allow 0.427 and is held at 0.29.
  const scale = Math.min(0.29, 256 / Math.max(width, height))
  const shrunk = { ...whole, transform: { ...whole.transform, scale } }
  const layers = [{ id: 'title', clips: [centreGroupAt(shrunk, { x: 150, y: 150 })] }]
  return { ...current, timeline: { fps: PREVIEW_FRAME_RATE, layers } }
}

const animatedText: Sample = {
  project: stageOf(300, 300),
  async apply(host, { variant }) {
    // The insertion must be finished before the shrinking, which looks for the title in the
    // project.
    await insertAnimatedText(host, variant.fileUrl!)
    host.apply(editOf(shrunkToTile))
    return { still: 2, span: [0, 2.4] }
  },
}

const effect: Sample = {
  project: stageOf(540, 540, [scene('day', 0, 3, 540)]),
  async apply(host, item) {
    await applyEffectPresetToClip(host, effectPresetItemOf(item), 'day')
    // At no single moment does a picture that only moves look different.
    const onlyMoves = item.facets.category?.includes('motion')
    // An effect that moves is drawn as the mean of the 17 frames from 0 to 0.8 seconds, others as
    // the single frame 23.
    return onlyMoves ? { still: 0, exposure: 0.8 } : { still: 1.15 }
  },
}

const transition: Sample = {
  project: stageOf(200, 200, [scene('day', 0, 1, 200), scene('night', 1, 1, 200)]),
  async apply(host, item) {
    const preset = transitionPresetItemOf(item)
    const overlay = await transitionOverlayFromPreset(host, preset)
    // Describes the stage above: two clips of one second each that meet on the main row.
    const cut = { shorterClipSeconds: 1, isOnMainRow: true }
    const { transition } = transitionFromPreset(host.project, preset, cut, overlay)
    // Slower than in use, so that a small tile can be followed.
    const slowed = { ...transition, beforeTicks: seconds(0.5), afterTicks: seconds(0.5) }
    host.apply(editOf((current) => setTransition(current, 'day', slowed)))
    // The slowed transition runs from 0.5 to 1.5 seconds around the cut at 1, so the span shows
    // both pictures at rest before and after it. The still lies just before the middle.
    return { still: 0.9, span: [0.3, 1.8] }
  },
}

/**
 * The invisible clip gives the timeline three seconds of content without covering the backdrop,
 * and the still at 1.5 falls within them.
 */
const motionBackground: Sample = {
  project: stageOf(480, 480, [{ ...scene('day', 0, 3, 480), opacity: 0 }]),
  async apply(host, { name, variant }) {
    // The backdrop refers to the file by the id that the import returns, so the edit has to wait
    // for it.
    const assetId = await host.media.import(mediaFromUrl(variant.fileUrl!, 'lottie', name))
    host.apply(
      editOf((current) => ({
        ...current,
        timeline: { ...current.timeline, backdrop: { kind: 'lottie', assetId } },
      })),
    )
    return { still: 1.5 }
  },
}

/**
 * The record type demands a sample for each kind, so a new kind does not compile until it has one
 * here.
 */
export const SAMPLES: Record<PreviewKind, Sample> = {
  'caption-style': captionStyle,
  'text-animation': textAnimation,
  'animated-text': animatedText,
  effect,
  transition,
  'motion-background': motionBackground,
}

import { CaptionStyle } from '../captions/index.ts'
import { Palette } from '../colour/index.ts'
import { Transition } from '../effects/index.ts'
import { KeyframeTrack } from '../keyframes/index.ts'
import {
  fraction,
  idText,
  positiveNumber,
  positiveTickCount,
  signedTickCount,
  tickCount,
  z,
} from '../schema.ts'
import { TimelineBackdrop } from './backdrop.ts'
import {
  AudioClip,
  type Clip,
  GifClip,
  ImageClip,
  LottieClip,
  RowEffect,
  TextClip,
  VideoClip,
} from './clips.ts'

const track = KeyframeTrack.optional()

const groupFields = {
  id: idText,
  kind: z.literal('group'),
  palette: Palette.optional(),
  startTicks: tickCount,
  contentInTicks: signedTickCount,
  durationTicks: positiveTickCount.optional(),
  hidden: z.boolean().optional(),
  transform: z.object({
    x: z.number(),
    y: z.number(),
    rotation: z.number().optional(),
    scale: positiveNumber.optional(),
  }),
  opacity: fraction.optional(),
  animation: z
    .object({
      'transform.x': track,
      'transform.y': track,
      'transform.rotation': track,
      'transform.scale': track,
      opacity: track,
    })
    .optional(),
}

export type GroupChild = Clip | GroupItem
export type GroupItem = z.infer<z.ZodObject<typeof groupFields>> & { children: GroupChild[] }

/** Items that move as one; a group without a duration lasts until its last child ends. */
export const GroupItem = z.object({
  ...groupFields,
  get children(): z.ZodArray<z.ZodType<GroupChild>> {
    return z.array(GroupChild)
  },
})

const clipSchemas = [
  VideoClip,
  ImageClip,
  GifClip,
  LottieClip,
  TextClip,
  AudioClip,
  GroupItem,
] as const

const GroupChild: z.ZodType<GroupChild> = z.discriminatedUnion('kind', clipSchemas)

export type TimelineItem = GroupChild | RowEffect
export const TimelineItem: z.ZodType<TimelineItem> = z.discriminatedUnion('kind', [
  ...clipSchemas,
  RowEffect,
])

/** A row of the timeline. */
export const Layer = z.object({
  id: idText,
  hidden: z.boolean().optional(),
  muted: z.boolean().optional(),
  gain: z.number().optional(),
  locked: z.boolean().optional(),
  clips: z.array(TimelineItem),
})
export type Layer = z.infer<typeof Layer>

/** A scene of the main row, or a part of one, that a cut took out. */
const CutScene = z.object({
  clip: VideoClip,
  /** The same moment in the other cells of a layout, on rows of their own. */
  copies: z.array(z.object({ layerId: idText, clip: VideoClip })),
  /** Whether its scene began and ended with it. */
  isStart: z.boolean(),
  isEnd: z.boolean(),
  /** What stood right behind it, and the last clip before it that was not cut. */
  before: idText.optional(),
  after: idText.optional(),
  /** How that clip gave way to it, where nothing else has followed since. */
  transitionIn: Transition.optional(),
})

const ItemEnd = z.object({
  durationTicks: positiveTickCount.optional(),
  transitionOut: Transition.optional(),
})

/** The end of an item that stayed: as it was, and as a cut left it between what is told here. */
const CutEnd = z.object({
  id: idText,
  startTicks: tickCount,
  next: idText.optional(),
  was: ItemEnd,
  is: ItemEnd,
  /** The talk has come to end before the item, which keeps its time all the same. */
  isPassed: z.boolean(),
})

const SourcePlace = z.object({
  startTicks: tickCount,
  durationTicks: positiveTickCount,
  contentInTicks: signedTickCount,
})

/** A B-roll that lost a part of its moment, in ticks of the source. */
const CutMoment = z.object({ id: idText, was: SourcePlace, is: SourcePlace })

/**
 * What cuts took from the film, so that it can return as it was. It is no part of the film: nothing
 * shows, sounds or counts it, and a reader that does not know it may drop it.
 */
export const CutMaterial = z.object({
  /** In the order of the main row. */
  scenes: z.array(CutScene),
  /** Rows with their items that begin behind the present end of the film. */
  layers: z.array(Layer),
  ends: z.array(CutEnd),
  moments: z.array(CutMoment),
})
export type CutMaterial = z.infer<typeof CutMaterial>

/** Rows are drawn in order, each over the rows before it. */
export const CompositionTimeline = z.object({
  fps: positiveNumber,
  gain: z.number().optional(),
  mainLayerId: idText.optional(),
  backdrop: TimelineBackdrop.optional(),
  layers: z.array(Layer),
  layersAboveCaptions: z.array(Layer).optional(),
  // Damaged, it may not keep the film itself from opening.
  cutMaterial: CutMaterial.optional().catch(undefined),
})
export type CompositionTimeline = z.infer<typeof CompositionTimeline>

export const Display = z.object({
  width: z.int().positive(),
  height: z.int().positive(),
  backgroundColor: idText,
})
export type Display = z.infer<typeof Display>

/** The record tree of a project, before the rules that span it. */
export const compositionFields = z.object({
  display: Display,
  palette: Palette.optional(),
  captions: CaptionStyle.optional(),
  timeline: CompositionTimeline,
})
export type Composition = z.infer<typeof compositionFields>

/** Every row in drawing order: those below the captions, then those above. */
export function allLayers({ timeline }: Composition): Layer[] {
  return [...timeline.layers, ...(timeline.layersAboveCaptions ?? [])]
}

export const MediaKind = z.enum(['video', 'audio', 'image', 'gif', 'lottie'])
export type MediaKind = z.infer<typeof MediaKind>

import { CaptionStyle } from '../captions/index.ts'
import { Palette } from '../colour/index.ts'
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

/** Rows are drawn in order, each over the rows before it. */
export const CompositionTimeline = z.object({
  fps: positiveNumber,
  gain: z.number().optional(),
  mainLayerId: idText.optional(),
  backdrop: TimelineBackdrop.optional(),
  layers: z.array(Layer),
  layersAboveCaptions: z.array(Layer).optional(),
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

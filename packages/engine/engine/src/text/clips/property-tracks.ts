/*
 * Computes a text definition as its keyframe tracks have it at a given time. The tracks are
 * applied one after another, each making a new definition from the last, and the track's name
 * decides whether the box, the block style alone or the runs as well are changed. Box tracks add a
 * box where there is none, but a track for a wrap or an effect that is missing throws.
 */
import {
  interpolateKeyframes,
  type TextBackground,
  textBoxLook,
  type TextDefinition,
  type TextRunStyle,
  type Tick,
} from '@kavrix/editor-document'

import { DEFAULT_FONT_SIZE } from './style-conversion.ts'

/** A style without a size has the usual one, so a text that grows from 0 would flash up in it. */
const MIN_FONT_SIZE = 0.001

type TrackName = keyof NonNullable<TextDefinition['animation']>
type BoxLook = NonNullable<ReturnType<typeof textBoxLook>>

/** The definition as its keyframes have it at a time; the given one is left untouched. */
export function applyPropertyTracks(
  definition: TextDefinition,
  contentTicks: Tick,
): TextDefinition {
  let text = definition
  for (const [name, track] of Object.entries(definition.animation ?? {})) {
    if (track?.length)
      text = withProperty(text, name as TrackName, interpolateKeyframes(track, contentTicks))
  }
  return text
}

function withProperty(text: TextDefinition, name: TrackName, value: number): TextDefinition {
  // Read from the text as changed so far, so the X and Y padding tracks keep each other's values.
  const [top, right, bottom, left] = textBoxLook(text.style)?.padding ?? [0, 0, 0, 0]
  switch (name) {
    case 'boxRadius':
      return withBox(text, { radius: value })
    case 'boxPaddingX':
      return withBox(text, { padding: [top, value, bottom, value] })
    case 'boxPaddingY':
      return withBox(text, { padding: [value, right, value, left] })
    case 'fontSize': {
      const size = text.style.fontSize ?? DEFAULT_FONT_SIZE
      const tracked = Math.max(MIN_FONT_SIZE, value)
      // Runs keep their proportion to the block: when a block of 20 is tracked to 40, a run of 30
      // becomes 60. A run without a size counts as 20 and is given 40.
      const scaled = withStyles(text, ({ fontSize = size }) => ({
        fontSize: fontSize * (tracked / size),
      }))
      // The block takes the tracked size itself, not the product of a division and a
      // multiplication.
      return { ...scaled, style: { ...text.style, fontSize: tracked } }
    }
    case 'letterSpacing':
      return withStyles(text, () => ({ letterSpacing: value }))
    case 'lineHeight':
    case 'renderScale':
      return { ...text, style: { ...text.style, [name]: value } }
    case 'wrap.width':
      if (!text.style.wrap) throw missingGroup(name, 'wrap')
      return { ...text, style: { ...text.style, wrap: { width: value } } }
    default: {
      // A name such as `stroke.width` splits into the effect and the field to set in it.
      const [group, field] = name.split('.') as ['stroke' | 'shadow', string]
      return withStyles(text, (style) => {
        if (!style[group]) throw missingGroup(name, group)
        return { [group]: { ...style[group], [field]: value } }
      })
    }
  }
}

type SharedFields = Omit<TextRunStyle, 'backgrounds'>

/**
 * Lays the changed fields over the block and over every run, since a run's own value would
 * otherwise hide the block's.
 */
function withStyles(
  text: TextDefinition,
  change: (style: SharedFields) => SharedFields,
): TextDefinition {
  return {
    ...text,
    style: { ...text.style, ...change(text.style) },
    runs: text.runs.map((run) => ({ ...run, style: { ...run.style, ...change(run.style) } })),
  }
}

function withBox(text: TextDefinition, change: Partial<BoxLook>): TextDefinition {
  // A new box goes ahead of the other backgrounds. Boxes come out as new objects, so poses stored
  // under the old ones no longer apply to them.
  const added: TextBackground[] = textBoxLook(text.style)
    ? []
    : [{ around: 'block', look: { kind: 'box' } }]
  const backgrounds = [...added, ...(text.style.backgrounds ?? [])].map((background) =>
    background.look.kind === 'box'
      ? { ...background, look: { ...background.look, ...change } }
      : background,
  )
  return { ...text, style: { ...text.style, backgrounds } }
}

const missingGroup = (name: string, group: string): Error =>
  new Error(`Text ${name} track without a ${group}`)

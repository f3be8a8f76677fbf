/*
 * Sets fields of single clips and items, found by id, and gives back the changed composition. Each
 * setter passes a callback to updateClip or updateItem; the callback checks that the kind of item
 * can hold the field, and throws if it cannot. Most changes go through mergeFields, where a field
 * given as undefined is removed and one left out stays as it was.
 */
import {
  type CaptionOverride,
  type CaptionWord,
  storedWordsOf,
  withDeletedWords,
} from '../captions/index.ts'
import { parseComposition } from '../composition/index.ts'
import type { BlendMode, Effect, EffectWindow } from '../effects/index.ts'
import {
  type Backdrop,
  type Clip,
  type ClipLayout,
  type ColorAdjustments,
  type Composition,
  type Crop,
  type FramedClip,
  type ImageClip,
  isFramedClip,
  isHeardClip,
  type LayoutCell,
  type Lut,
  type Transform,
} from '../items/index.ts'
import type { LottieOverride } from '../lottie-override.ts'
import type { AudioTrack } from '../sound.ts'
import { updateClip, updateItem } from './map-items.ts'
import { type FieldsOf, mergeFields } from './merge-fields.ts'

/**
 * Returns the very clip it was given, narrowed in type, so that callers can read and merge framing
 * fields without a check of their own.
 */
export function framedClip(clip: Clip): FramedClip {
  if (isFramedClip(clip)) return clip
  throw new Error(`A ${clip.kind} clip has no framed picture`)
}

/** What every framed clip has, whatever it shows. */
type FramingFields = FieldsOf<Omit<ImageClip, 'kind' | 'id' | 'image'>>

export function setClipFraming(
  project: Composition,
  clipId: string,
  fields: FramingFields,
): Composition {
  return updateClip(project, clipId, (clip) => mergeFields<FramedClip>(framedClip(clip), fields))
}

/** Frames a clip anew, alone or with further cells that show its source again. */
export function setClipFramingLayout(
  project: Composition,
  clipId: string,
  { transform, crop }: { transform: Transform; crop?: Crop },
  layout: ClipLayout | undefined,
): Composition {
  // The undefined values matter: a crop or layout that was not given, and the zoom, are removed,
  // so nothing of the old framing mixes with the new.
  return setClipFraming(project, clipId, { transform, crop, layout, zoom: undefined })
}

export function setLayoutCell(
  project: Composition,
  clipId: string,
  cellIndex: number,
  fields: FieldsOf<LayoutCell>,
): Composition {
  return updateClip(project, clipId, (clip) => {
    const framed = framedClip(clip)
    const cell = framed.layout?.cells[cellIndex]
    // This check also stops negative indexes: reading cells[-1] gives undefined, whereas with(-1)
    // below would replace the last cell.
    if (!framed.layout || !cell) throw new Error('Missing layout cell')
    const cells = framed.layout.cells.with(cellIndex, mergeFields(cell, fields))
    return { ...framed, layout: { ...framed.layout, cells } }
  })
}

export function setClipLut(
  project: Composition,
  clipId: string,
  lut: Lut | undefined,
): Composition {
  return setClipFraming(project, clipId, { lut })
}

export function setClipColourAdjustments(
  project: Composition,
  clipId: string,
  colorAdjustments: ColorAdjustments | undefined,
): Composition {
  return setClipFraming(project, clipId, { colorAdjustments })
}

export function setClipBackdrop(
  project: Composition,
  clipId: string,
  backdrop: Backdrop | undefined,
): Composition {
  // A Lottie takes any backdrop but a blur of itself, which falls through to framedClip and
  // throws. An undefined backdrop takes the first branch too, so it can be removed from a Lottie.
  const changed = updateClip(project, clipId, (clip) =>
    clip.kind === 'lottie' && backdrop?.kind !== 'blurredSelf'
      ? mergeFields(clip, { backdrop })
      : mergeFields(framedClip(clip), { backdrop }),
  )
  // Reads the whole result again, so a backdrop that parseComposition refuses throws here instead
  // of entering the project.
  return parseComposition(changed)
}

export function setClipOpacity(project: Composition, itemId: string, opacity: number): Composition {
  // Goes through updateItem because groups, which are not clips, have an opacity as well.
  return updateItem(project, itemId, (item) => {
    if (item.kind === 'audio' || item.kind === 'effect') {
      throw new Error(`A ${item.kind} item has no opacity`)
    }
    return { ...item, opacity }
  })
}

export function setClipBlend(project: Composition, clipId: string, blend: BlendMode): Composition {
  return updateClip(project, clipId, (clip) => {
    if (clip.kind === 'audio') throw new Error('An audio clip has no blend')
    return { ...clip, blend }
  })
}

export function setClipEffects(
  project: Composition,
  clipId: string,
  effects: readonly EffectWindow[],
): Composition {
  return updateClip(project, clipId, (clip) => {
    if (clip.kind === 'audio') throw new Error('An audio clip has no effects')
    // Copies the list, so that a caller who later changes its own array does not change the
    // project.
    return { ...clip, effects: [...effects] }
  })
}

export function setEffectItemEffect(
  project: Composition,
  itemId: string,
  effect: Effect,
): Composition {
  return updateItem(project, itemId, (item) => {
    if (item.kind !== 'effect') throw new Error(`Item ${itemId} is not an effect`)
    return { ...item, effect }
  })
}

export function setClipSound(
  project: Composition,
  clipId: string,
  fields: FieldsOf<AudioTrack>,
): Composition {
  return updateClip(project, clipId, (clip) => {
    // Covers both a kind that cannot be heard and a clip that merely lacks a track: fields are
    // merged into an existing track, and none is created.
    if (!isHeardClip(clip) || !clip.audio) {
      throw new Error(`Clip ${clipId} has no sound`)
    }
    return { ...clip, audio: mergeFields(clip.audio, fields) }
  })
}

export function setClipCaptioned(
  project: Composition,
  clipId: string,
  captioned: CaptionOverride | undefined,
): Composition {
  return updateClip(project, clipId, (clip) => {
    if (clip.kind !== 'video') throw new Error(`A ${clip.kind} clip has no captions`)
    return mergeFields(clip, { captioned })
  })
}

/** Gives a captioned clip words of its own, instead of those of its video. */
export function setCaptionWords(
  project: Composition,
  clipId: string,
  words: readonly CaptionWord[],
): Composition {
  // Equal starts pass, so [1, 1] is accepted and [2, 1] is not. End times are not compared.
  if (words.some((word, index) => index > 0 && word.startTicks < words[index - 1]!.startTicks)) {
    throw new Error('Caption words must be in time order')
  }
  return updateClip(project, clipId, (clip) => {
    if (clip.kind !== 'video' || !clip.captioned) throw new Error(`Clip ${clipId} is not captioned`)
    // The earlier words must be read before they are replaced, as withDeletedWords works from both
    // lists. A project without captions counts as having no transcripts.
    const earlier = storedWordsOf(project.captions?.transcripts ?? {}, clip)
    return { ...clip, captioned: { ...clip.captioned, words: withDeletedWords(earlier, words) } }
  })
}

export function setLottieOverrides(
  project: Composition,
  clipId: string,
  overrides: readonly LottieOverride[],
): Composition {
  return updateClip(project, clipId, (clip) => {
    if (clip.kind !== 'lottie') throw new Error(`A ${clip.kind} clip is not a Lottie`)
    // An empty list removes the field instead of storing an empty array.
    return mergeFields(clip, { overrides: overrides.length > 0 ? [...overrides] : undefined })
  })
}

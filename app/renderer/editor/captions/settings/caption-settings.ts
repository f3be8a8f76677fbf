import {
  type CaptionOverride,
  type CaptionSettings,
  type CaptionWord,
  type Composition,
  type FieldsOf,
  mapLayers,
  type ProjectEdit,
  resolveClipCaptions,
  setClipCaptioned,
  setProjectCaptions,
} from '@kavrix/editor-document'

import { captionAnchorY, captionPlacementOf, scaledPlacement } from './caption-placement.ts'
import { captionedVideoClips, findVideoClip, requireCaptions } from './captioned-clips.ts'
import { withTranscript, withWordsNear } from './known-words.ts'

export type CaptionTarget = { kind: 'all' } | { kind: 'clip'; clipId: string }

export type CaptionSection = keyof CaptionSettings

/** The sections that are records, so that single values of them can change. */
export type PatchableCaptionSection = 'style' | 'activeWord' | 'activeLine' | 'layout' | 'placement'

type SectionValues<Section extends PatchableCaptionSection> = FieldsOf<
  NonNullable<CaptionSettings[Section]>
>

/** What a preset sets: its size is a scale, since the placement stays the project's. */
export type ScaledCaptionStyle = Omit<
  CaptionSettings,
  'placement' | 'hidden' | 'locale' | 'opacity'
> & { scale?: number }

export type CaptionTranscript = {
  assetId: string
  words: CaptionWord[]
  locale: string
  clipIds: readonly string[]
  style: ScaledCaptionStyle
}

/** Clips that are captioned already keep their captions, and the project the words that they show. */
export function addCaptionTranscript(
  project: Composition,
  { assetId, words, locale, clipIds, style: { scale, ...sections } }: CaptionTranscript,
): Composition {
  const settings = project.captions ?? {
    ...withoutUnset(sections),
    placement: scaledPlacement({ x: 0.5, y: captionAnchorY }, scale),
    locale,
    transcripts: {},
  }
  const isShown = captionedVideoClips(project).some(({ clip }) => clip.video.assetId === assetId)
  const styled = setProjectCaptions(project, settings)
  let changed = isShown
    ? withWordsNear(styled, assetId, { fromTicks: 0, toTicks: Infinity }, words)
    : withTranscript(styled, assetId, words)
  for (const clipId of clipIds) {
    const { clip, layerId } = findVideoClip(changed, clipId)
    if (clip.captioned) continue
    changed = setClipCaptioned(changed, clipId, {
      ...(layerId !== project.timeline.mainLayerId && {
        placement: scaledPlacement(captionPlacementOf(project, clip), scale),
      }),
      ...(settings.locale !== locale && { locale }),
    })
  }
  return changed
}

export function applyCaptionStyle(
  project: Composition,
  { scale, ...sections }: ScaledCaptionStyle,
  target: CaptionTarget,
): Composition {
  const styled = ({ placement }: CaptionSettings) => ({
    ...sections,
    placement: scaledPlacement(placement, scale),
  })
  if (target.kind === 'clip') return changeClip(project, target.clipId, styled)
  const inherited = Object.fromEntries(Object.keys(sections).map((section) => [section, undefined]))
  return changeAll(project, styled, ({ placement }) => ({
    ...inherited,
    placement: placement && scaledPlacement(placement, scale),
  }))
}

export function setCaptionSetting<Section extends CaptionSection>(
  project: Composition,
  target: CaptionTarget,
  section: Section,
  value: CaptionSettings[Section],
): Composition {
  const set = () => ({ [section]: value })
  return target.kind === 'clip'
    ? changeClip(project, target.clipId, set)
    : changeAll(project, set, () => ({ [section]: undefined }))
}

/** A key given without a value is removed from the section. */
export function patchCaptionSetting<Section extends PatchableCaptionSection>(
  project: Composition,
  target: CaptionTarget,
  section: Section,
  values: SectionValues<Section>,
): Composition {
  const patched = (settings: CaptionOverride) => ({
    [section]: withoutUnset({ ...settings[section], ...values }),
  })
  return target.kind === 'clip'
    ? changeClip(project, target.clipId, patched)
    : changeAll(project, patched, (override) => (override[section] ? patched(override) : {}))
}

export function captionSettingsEdit<Section extends PatchableCaptionSection>(
  target: CaptionTarget,
  section: Section,
  values: SectionValues<Section>,
): ProjectEdit {
  return (project) => ({
    project: patchCaptionSetting(project, target, section, values),
    dropped: [],
  })
}

export function captionsVisible(project: Composition): boolean {
  const { captions } = project
  if (!captions) return true
  const clips = captionedVideoClips(project)
  return clips.some(({ clip }) => !resolveClipCaptions(captions, clip).hidden)
}

export function setCaptionsVisible(
  project: Composition,
  visible: boolean,
  rowId?: string,
): Composition {
  if (rowId === undefined) return setCaptionSetting(project, { kind: 'all' }, 'hidden', !visible)
  requireCaptions(project)
  return changeOverrides(project, () => ({ hidden: !visible }), rowId)
}

type Sections = FieldsOf<CaptionSettings>

function changeClip(
  project: Composition,
  clipId: string,
  sectionsFor: (inForce: CaptionSettings) => Sections,
): Composition {
  const captions = requireCaptions(project)
  const { clip } = findVideoClip(project, clipId)
  const sections = sectionsFor(resolveClipCaptions(captions, clip).settings)
  return setClipCaptioned(project, clipId, withoutUnset({ ...clip.captioned, ...sections }))
}

function changeAll(
  project: Composition,
  sectionsFor: (settings: CaptionSettings) => Sections,
  ownSectionsFor: (override: CaptionOverride) => Sections,
): Composition {
  const captions = requireCaptions(project)
  const changed = withoutUnset({ ...captions, ...(sectionsFor(captions) as object) })
  return changeOverrides(setProjectCaptions(project, changed), ownSectionsFor)
}

/** One pass that keeps untouched clips as they are: a drag of the captions runs it on every move. */
function changeOverrides(
  project: Composition,
  sectionsFor: (override: CaptionOverride) => Sections,
  rowId?: string,
): Composition {
  return mapLayers(project, (layer) => {
    if (rowId !== undefined && layer.id !== rowId) return layer
    const clips = layer.clips.map((clip) => {
      if (clip.kind !== 'video' || !clip.captioned) return clip
      const { captioned } = clip
      const sections = sectionsFor(captioned)
      const names = Object.keys(sections) as CaptionSection[]
      if (names.every((name) => sections[name] === captioned[name])) return clip
      if (layer.locked) throw new Error('Layer is locked')
      return { ...clip, captioned: withoutUnset({ ...captioned, ...sections }) }
    })
    return clips.every((clip, index) => clip === layer.clips[index]) ? layer : { ...layer, clips }
  })
}

function withoutUnset<Fields extends object>(fields: Fields): Fields {
  const entries = Object.entries(fields).filter(([, value]) => value !== undefined)
  return Object.fromEntries(entries) as Fields
}

/*
 * Walks a saved fragment and hands each visible colour to the visitor together with its path. The
 * entry point tries the places where layers, groups, backgrounds and transitions may stand, so
 * whole projects, presets and wrapped single clips go through the same code. Clips are split into
 * style groups, animation properties, gradient stops and custom data, and the value walkers make
 * the final visits. Value and path travel together as one place, so the path always matches what
 * was read.
 */
import { CAPTION_STYLE_KEYS, LOTTIE_COLOR_PROPERTY_TYPES } from '@kavrix/engine/catalogue'

import { customDataEntries, isRecord, recordOrEmpty } from '../../saved-values.ts'
import { walkStyleGroup } from './walk-styles.ts'
import { walkTransitions } from './walk-transitions.ts'
import {
  elementsAt,
  fieldAt,
  type Place,
  type Visitor,
  walkColorValue,
  walkPalette,
  walkStops,
  walkText,
} from './walk-values.ts'

/** Visits every colour of a piece of a saved project that can be seen. Paths begin with "$". */
export function walkStyleColors(fragment: unknown, visit: Visitor): void {
  const root = { value: fragment, path: '$' }
  walkRows(fieldAt(fieldAt(root, 'timeline'), 'layers'), visit)
  walkRows(fieldAt(root, 'layers'), visit)
  for (const group of elementsAt(fieldAt(root, 'groups'))) {
    walkPalette(fieldAt(group, 'palette'), visit)
    walkRows(fieldAt(group, 'layers'), visit)
    walkCaptionReferences(fieldAt(group, 'captionReferences'), visit)
  }
  // No saved project needs this key: the palette mapping wraps a scene background under it to have
  // it walked alone.
  walkSceneBackground(fieldAt(root, 'projectBackground'), visit)
  walkTransitions(fieldAt(root, 'transitions'), visit)
  walkTransitions(fieldAt(fieldAt(root, 'data'), 'transitions'), visit)
}

function walkRows(rows: Place, visit: Visitor): void {
  for (const row of elementsAt(rows)) {
    for (const clip of elementsAt(fieldAt(row, 'clips'))) walkClip(clip, visit)
  }
}

function walkClip(clip: Place, visit: Visitor): void {
  const { type } = recordOrEmpty(clip.value)
  // The block style and its further styles go in as one group, because a run may switch on a
  // stroke whose colour stands in the block.
  walkStyleGroup([fieldAt(clip, 'style'), ...furtherStylesOf(clip, type)], visit)
  if (type === 'CustomLottieClip') {
    for (const property of elementsAt(fieldAt(clip, 'properties'))) {
      if (holdsColor(fieldAt(property, 'type').value))
        walkColorValue(fieldAt(property, 'value'), visit)
    }
  }
  // A gradient clip keeps its stops directly on the clip, not under a style.
  if (type === 'GradientClip') walkStops(clip, visit)
  walkCustomData(clip, visit)
}

function holdsColor(propertyType: unknown): boolean {
  if (typeof propertyType !== 'string') return false
  // Brings both spellings to one form, so `GRADIENT_FILL_COLOR` is looked up as
  // `gradient-fill-color`.
  return LOTTIE_COLOR_PROPERTY_TYPES.has(propertyType.toLowerCase().replaceAll('_', '-'))
}

function furtherStylesOf(clip: Place, type: unknown): Place[] {
  if (type === 'CaptionClip' || type === 'CaptionsClip')
    return captionStylesOf(fieldAt(clip, 'config'))
  if (type !== 'CustomTextClip') return []
  return [
    ...elementsAt(fieldAt(clip, 'styleRuns')).map((run) => fieldAt(run, 'style')),
    ...elementsAt(fieldAt(clip, 'textAnimators')).map((animator) =>
      fieldAt(animator, 'properties'),
    ),
  ]
}

function captionStylesOf(config: Place): Place[] {
  return CAPTION_STYLE_KEYS.map((key) => fieldAt(config, key))
}

function walkCustomData(clip: Place, visit: Visitor): void {
  const entries = customDataEntries(recordOrEmpty(clip.value).customData)
  if (entries.length === 0) return
  // Entries are rebuilt as an object so that paths use names, as in
  // `customData.smartTemplateBackground`, and not list positions. The palette mapping compares
  // against such paths. If a name occurs twice, the later entry wins.
  const data = { value: Object.fromEntries(entries), path: `${clip.path}.customData` }
  const textStyles = fieldAt(fieldAt(data, 'clipReference'), 'textStyles')
  for (const name of Object.keys(recordOrEmpty(textStyles.value))) {
    // Each named style forms a group of its own, so a stroke switched on in one does not make the
    // stroke colour of another count.
    walkStyleGroup([fieldAt(textStyles, name)], visit)
  }
  walkCaptionReferences(fieldAt(data, 'captionReferences'), visit)
  walkCaptionReferences(fieldAt(data, 'captionReference'), visit)
  walkSceneBackground(fieldAt(data, 'smartTemplateBackground'), visit)
  walkPalette(fieldAt(data, 'motionBackgroundPalette'), visit)
}

function walkCaptionReferences(references: Place, visit: Visitor): void {
  // Accepts a single reference or a list of them. A single one keeps its path without an index.
  for (const reference of isRecord(references.value) ? [references] : elementsAt(references)) {
    walkStyleGroup(captionStylesOf(fieldAt(reference, 'captionStyleConfig')), visit)
  }
}

function walkSceneBackground(background: Place, visit: Visitor): void {
  // Only the field that belongs to the kind is read, so a colour left over from another kind is
  // not visited.
  const { kind } = recordOrEmpty(background.value)
  if (kind === 'color') walkText(fieldAt(background, 'color'), visit)
  if (kind === 'gradient') walkStops(background, visit)
  if (kind === 'motion') walkPalette(fieldAt(background, 'palette'), visit)
}

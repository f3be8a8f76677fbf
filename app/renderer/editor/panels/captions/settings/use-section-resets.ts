/*
 * Builds a set of callbacks that put parts of the caption settings back to the preset whose id the
 * settings carry. The preset is found among the public styles and converted against the current
 * project while rendering. Text style keys then go through applyStyle, while the active word,
 * active line and layout go through apply as project edits.
 */
import { composeEdits, type Composition, type TextStyle } from '@kavrix/editor-document'
import type { PublicCaptionStyle } from '@kavrix/service-records'

import { captionSettingsEdit, setCaptionSetting } from '../../../captions/index.ts'
import { captionStyleFromPreset, usePublicCaptionStyles } from '../../../captions/presets/index.ts'
import { editOf } from '../../../host/index.ts'
import type { CaptionStyling } from '../caption-styling.ts'

const BASIC_KEYS = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'align',
  'textTransform',
  'letterSpacing',
  'wordSpacing',
  'lineHeight',
] as const

/** Puts sections back to the style that the captions came from; nothing when that is unknown. */
export function useSectionResets({ host, settings, target, apply, applyStyle }: CaptionStyling) {
  const { styles } = usePublicCaptionStyles()
  // Compared as text because presetId is matched strictly: an id of 12 matches '12'.
  const source = styles.find(({ id }) => String(id) === settings.presetId)
  const preset = source && convertedOrNothing(source, host.project)
  if (!preset) return undefined

  // A key that the preset lacks is still handed on, with the value undefined.
  const resetStyle = (keys: readonly (keyof TextStyle)[]) => () =>
    applyStyle(Object.fromEntries(keys.map((key) => [key, preset.style[key]])))
  const resetActive = (section: 'activeWord' | 'activeLine') => () =>
    apply(editOf((project) => setCaptionSetting(project, target, section, preset[section])))
  const { maxLines, maxWordsPerLine, maxWidth } = preset.layout
  return {
    basic: resetStyle(BASIC_KEYS),
    fill: resetStyle(['fill', 'stroke']),
    background: resetStyle(['backgrounds']),
    shadow: resetStyle(['shadow']),
    activeWord: resetActive('activeWord'),
    activeLine: resetActive('activeLine'),
    // Layout and animations are composed into one edit, so apply runs once. A preset without
    // animations writes an empty list.
    layout: () =>
      apply(
        composeEdits([
          captionSettingsEdit(target, 'layout', { maxLines, maxWordsPerLine, maxWidth }),
          editOf((project) =>
            setCaptionSetting(project, target, 'animations', preset.animations ?? []),
          ),
        ]),
      ),
  }
}

function convertedOrNothing(source: PublicCaptionStyle, project: Composition) {
  try {
    // Runs during render, so a throw here would otherwise break the whole panel.
    return captionStyleFromPreset(source, project)
  } catch {
    return undefined
  }
}

import {
  type FieldsOf,
  type ProjectEdit,
  textBoxLook,
  type TextStyle,
} from '@kavrix/editor-document'

import {
  captionSettingsEdit,
  selectedCaptionSettings,
  useCaptionGeneration,
} from '../../captions/index.ts'
import type { EditorHost } from '../../host/index.ts'

export const captionDefaultFontSize = 24

export type CaptionStyling = NonNullable<ReturnType<typeof useCaptionStyling>>

/** The selected captions' settings, and edits that go where "apply to all" says. */
export function useCaptionStyling(host: EditorHost) {
  const selected = selectedCaptionSettings(host, useCaptionGeneration().applyToAll)
  if (!selected) return undefined
  const { settings, target } = selected
  const styleEdit = (values: FieldsOf<TextStyle>) => captionSettingsEdit(target, 'style', values)
  const apply = (edit: ProjectEdit) => host.run(() => host.apply(edit))
  return {
    host,
    settings,
    target,
    style: settings.style,
    box: textBoxLook(settings.style),
    styleEdit,
    apply,
    applyStyle: (values: FieldsOf<TextStyle>) => apply(styleEdit(values)),
  }
}

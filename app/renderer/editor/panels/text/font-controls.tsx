/*
 * Binds the shared font controls to one text clip, reading its style values and writing changes
 * back as text style edits.
 */
import type { TextClip } from '@kavrix/editor-document'

import type { EditorHost } from '../../host/index.ts'
import { textBoxSettings } from '../../inspector/index.ts'
import { FontControls } from '../lettering/index.ts'
import { setTextStyleEdit, textFontFamily, textStyleValue } from './text-style.ts'

type TextFontControlsProps = {
  host: EditorHost
  text: TextClip
  sizeLabel: string
  compact?: boolean
}

export function TextFontControls({ host, text, ...look }: TextFontControlsProps) {
  // Differing sizes show as 'mixed'. If the style sets no size, the one from the text box settings
  // is shown, so the field is not left blank.
  const size = textStyleValue(text, 'fontSize')
  return (
    <FontControls
      {...look}
      host={host}
      family={textFontFamily(text)}
      isFamilyMixed={textStyleValue(text, 'fontFamily').mixed}
      weight={textStyleValue(text, 'fontWeight').value}
      size={size.mixed ? 'mixed' : (size.value ?? textBoxSettings(host.project, text).fontSize)}
      edit={(style) => setTextStyleEdit(text, style)}
    />
  )
}

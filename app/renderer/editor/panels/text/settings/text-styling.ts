/*
 * Binds the settings rows to one text: `edit` only builds the edit and leaves applying it to the
 * control, while `apply` builds it and applies it through the host at once.
 */
import type { TextClip } from '@kavrix/editor-document'

import type { EditorHost } from '../../../host/index.ts'
import { setTextStyleEdit, type TextStyleValues } from '../text-style.ts'

export type TextStyling = ReturnType<typeof textStylingOf>

/** Sliders and swatches take `edit`; buttons and switches `apply`. */
export function textStylingOf(host: EditorHost, text: TextClip) {
  const edit = (style: TextStyleValues) => setTextStyleEdit(text, style)
  const apply = (style: TextStyleValues) => host.run(() => host.apply(edit(style)))
  return { host, text, edit, apply }
}

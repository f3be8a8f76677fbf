/*
 * Keeps the chosen id in React state for this view and in stored text for later mounts. An id that
 * the list lacks falls back to the first entry, and an empty list gives undefined.
 */
import type { PublicCaptionStyle } from '@kavrix/service-records'
import { useState } from 'react'

import { storedText } from '../../../foundation/stored-values/index.ts'

const storedId = storedText('video-editor:last-caption-style-id')

/** The style chosen last, in any project; else the first. */
export function useChosenPreset(presets: readonly PublicCaptionStyle[]) {
  const [chosenId, setChosenId] = useState(storedId.read)
  function choose({ id }: PublicCaptionStyle): void {
    setChosenId(String(id))
    storedId.write(String(id))
  }
  return [presets.find(({ id }) => String(id) === chosenId) ?? presets[0], choose] as const
}

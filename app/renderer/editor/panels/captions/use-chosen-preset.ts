import type { PublicCaptionStyle } from '@kavrix/service-records'
import { useState } from 'react'

const STORAGE_KEY = 'video-editor:last-caption-style-id'

/** The style chosen last, in any project; else the first. */
export function useChosenPreset(presets: readonly PublicCaptionStyle[]) {
  const [chosenId, setChosenId] = useState(storedId)
  function choose({ id }: PublicCaptionStyle): void {
    setChosenId(String(id))
    try {
      localStorage.setItem(STORAGE_KEY, String(id))
    } catch {
      // The choice still holds while the panel is open.
    }
  }
  return [presets.find(({ id }) => String(id) === chosenId) ?? presets[0], choose] as const
}

function storedId(): string | null {
  try {
    return localStorage.getItem(STORAGE_KEY)
  } catch {
    return null
  }
}

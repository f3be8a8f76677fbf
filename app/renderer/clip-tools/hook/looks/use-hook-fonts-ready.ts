import { loadFontFamilies, registerKomikaAxis } from '@kavrix/engine/fonts'
import { useEffect, useState } from 'react'

import { type AgentHookText, hookPresetFonts } from '../headline/index.ts'

/** A font that fails counts as settled: the previews then draw in another. */
export function useHookFontsReady(original: AgentHookText | null): boolean {
  const [ownFamily = ''] = [original?.clip.text.style.fontFamily ?? []].flat()
  const [settledWith, setSettledWith] = useState<string>()
  useEffect(() => {
    registerKomikaAxis()
    const families = [...hookPresetFonts, ownFamily].filter(Boolean)
    const loads = families.map((family) => loadFontFamilies([family]))
    void Promise.allSettled(loads).then(() => setSettledWith(ownFamily))
  }, [ownFamily])
  return settledWith === ownFamily
}

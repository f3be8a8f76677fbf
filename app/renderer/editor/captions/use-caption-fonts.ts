import { type Composition, resolveClipCaptions } from '@kavrix/editor-document'
import { captionFontFamilies, fontFamiliesLoaded, loadFontFamilies } from '@kavrix/engine/fonts'
import { useEffect, useMemo, useState } from 'react'

import { captionedVideoClips } from './settings/index.ts'

/** Renders again when the captions' fonts have come: what was measured before is a fallback's. */
export function useCaptionFonts(project: Composition): void {
  const [, setLoaded] = useState<string>()
  const wanted = useMemo(() => familiesOf(project).join('\n'), [project])
  useEffect(() => {
    const families = wanted.split('\n')
    if (!wanted || fontFamiliesLoaded(families)) return
    // The preview reports a font that does not load.
    loadFontFamilies(families).then(
      () => setLoaded(wanted),
      () => {},
    )
  }, [wanted])
}

function familiesOf(project: Composition): string[] {
  const { captions } = project
  if (!captions) return []
  const families = captionedVideoClips(project).flatMap(({ clip }) =>
    captionFontFamilies(resolveClipCaptions(captions, clip)),
  )
  return [...new Set(families)]
}

/*
 * Shows the buttons that open the palette, icon and text panels for the current selection. What
 * appears depends on lottieEditTargets, which both functions here ask afresh, so nothing is stored
 * between renders. A caller can use the boolean to learn whether there is anything to show before
 * it makes room for the toolbar.
 */
import { PaletteIcon, ReplaceIcon, TypeIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import type { EditorHost } from '../../host/index.ts'
import { PanelOpener } from '../parts/index.ts'
import { lottieEditTargets } from './lottie-edit-targets.ts'
import { PaletteStrip } from './palette-strip.tsx'

export function hasLottieTargets(host: EditorHost): boolean {
  // Counts keys and not values, so a target that does not apply has to be left out of the object,
  // not set to undefined.
  return Object.keys(lottieEditTargets(host)).length > 0
}

export function LottieToolbar({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor', { keyPrefix: 'forms.labels' })
  // A palette target may exist while no palette is in force; its button then shows the plain icon
  // instead of the colour strip.
  const { palette, icon, text } = lottieEditTargets(host)
  if (!palette && !icon && !text) return null
  return (
    <div className="flex shrink-0 items-center gap-1">
      {palette && (
        <PanelOpener
          isIconOnly
          host={host}
          panel="lottie-palette"
          label={t('palettes_styles')}
          icon={
            palette.palette ? (
              <PaletteStrip palette={palette.palette} className="h-4.5 w-25.5 rounded-medium" />
            ) : (
              <PaletteIcon />
            )
          }
        />
      )}
      {icon && (
        <PanelOpener
          host={host}
          panel="lottie-icon"
          icon={<ReplaceIcon />}
          label={t('swap_icon')}
        />
      )}
      {text && (
        <PanelOpener host={host} panel="lottie-text" icon={<TypeIcon />} label={t('edit_text')} />
      )}
    </div>
  )
}

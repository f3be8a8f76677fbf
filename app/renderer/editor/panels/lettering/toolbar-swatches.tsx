/*
 * Draws a short row of colour buttons with tooltips, each bound to its own value and edit maker. A
 * swatch's label serves as translation key and as React key, so it must be unique within the row.
 */
import { useTranslation } from 'react-i18next'

import { Tooltip, TooltipContent, TooltipTrigger } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { ColourSwatchButton, type EditMaker } from '../../inspector/index.ts'

const SWATCH_LIMIT = 4
const TOOLTIP_DELAY_MS = 200

export type ToolbarSwatch = {
  label:
    | `${'text' | 'active_word' | 'active_line' | 'stroke' | 'background' | 'shadow'}_color`
    | `text_gradient_${'from' | 'to'}`
  value: string
  edit: EditMaker<string>
}

type ToolbarSwatchesProps = { host: EditorHost; swatches: readonly ToolbarSwatch[] }

export function ToolbarSwatches({ host, swatches }: ToolbarSwatchesProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'captions_panel.toolbar' })
  // Swatches beyond the limit are dropped, which makes the caller's order matter: of six, the
  // fifth and sixth do not appear. The span gives the `asChild` trigger a plain element to attach
  // to.
  return (
    <div className="flex items-center gap-1.5 px-1">
      {swatches.slice(0, SWATCH_LIMIT).map(({ label, ...swatch }) => (
        <Tooltip key={label} delay={TOOLTIP_DELAY_MS}>
          <TooltipTrigger asChild>
            <span className="flex">
              <ColourSwatchButton
                {...swatch}
                host={host}
                label={t(label)}
                title=""
                className="size-6"
              />
            </span>
          </TooltipTrigger>
          <TooltipContent side="bottom">{t(label)}</TooltipContent>
        </Tooltip>
      ))}
    </div>
  )
}

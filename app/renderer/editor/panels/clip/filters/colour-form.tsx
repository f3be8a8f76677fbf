/*
 * Shows colour sliders that can be folded away, and a button that removes the adjustments again.
 * The given clip supplies the values on display, but an edit goes to all ids from
 * `colourTargetsOf`, through `lookEdit`. Apart from being expanded or not, the form holds no
 * state, so undoing an edit moves the sliders back as well.
 */
import type { FramedClip } from '@kavrix/editor-document'
import { SlidersHorizontalIcon } from 'lucide-react'
import { useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button } from '../../../../design-system/index.ts'
import type { EditorHost } from '../../../host/index.ts'
import { SliderField } from '../../../inspector/index.ts'
import { PanelSection } from '../../parts/index.ts'
import {
  COLOUR_SLIDERS,
  colourTargetsOf,
  idsOf,
  lookEdit,
  withColourAdjustment,
} from './look-edits.ts'

export function ColourForm({ host, clip }: { host: EditorHost; clip: FramedClip }) {
  const { t } = useTranslation('editor')
  const [isExpanded, setExpanded] = useState(false)
  // Finding the targets walks the whole project, hence the memo. The clip itself is in the set
  // even when it is unadjusted, so the first move of a slider can give it adjustments.
  const targets = useMemo(() => idsOf(colourTargetsOf(host.project, clip)), [host.project, clip])
  const adjustments = clip.colorAdjustments
  // Returning undefined makes `lookEdit` delete the field, and it does so on the other adjusted
  // clips of the same medium, too.
  const remove = () => host.apply(lookEdit(targets, 'colorAdjustments', () => undefined))
  return (
    <PanelSection title={t('colour_form.title')}>
      {adjustments && (
        <div>
          <p className="text-body-2">{t('colour_form.automatic')}</p>
          <p className="text-caption text-on-surface-muted">{t('colour_form.whole_video')}</p>
        </div>
      )}
      {isExpanded &&
        COLOUR_SLIDERS.map((key) => (
          <SliderField
            key={key}
            host={host}
            label={t(`colour_form.${key}`)}
            min={-1}
            max={1}
            step={0.01}
            format={(value) => String(Math.round(value * 100))}
            value={adjustments?.[key] ?? 0}
            edit={(value) =>
              lookEdit(targets, 'colorAdjustments', (own) => withColourAdjustment(own, key, value))
            }
          />
        ))}
      <div className="flex gap-2 *:h-8 *:rounded-large *:text-caption">
        <Button
          variant="tinted"
          intent="basic"
          size="sm"
          className="flex-1"
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          <SlidersHorizontalIcon />
          {t(`colour_form.${isExpanded ? 'close' : adjustments ? 'retouch' : 'adjust'}`)}
        </Button>
        {adjustments && (
          <Button variant="ghost" intent="neutral" size="sm" onClick={() => host.run(remove)}>
            {t('colour_form.remove')}
          </Button>
        )}
      </div>
    </PanelSection>
  )
}

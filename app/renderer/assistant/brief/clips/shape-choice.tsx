import { Radio } from '@base-ui/react/radio'
import { RadioGroup } from '@base-ui/react/radio-group'
import { RectangleHorizontalIcon, RectangleVerticalIcon, SquareIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { Aspect } from '../../../foundation/api/index.ts'
import { FORMAT_NAMES } from './choice-button.tsx'

const SHAPES = [
  ['9:16', RectangleVerticalIcon],
  ['16:9', RectangleHorizontalIcon],
  ['1:1', SquareIcon],
] as const

type ShapeChoiceProps = {
  shape: Aspect
  /** Those of other versions of the same clip */
  taken?: Aspect[]
  isHidden?: boolean
  onChoose: (shape: Aspect) => void
}

/** The shape in which a plan makes a clip. */
export function ShapeChoice({ shape, taken = [], isHidden, onChoose }: ShapeChoiceProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  return (
    <RadioGroup<Aspect>
      aria-label={t('facts.format')}
      value={shape}
      onValueChange={(next) => onChoose(next)}
      className={cn('flex', isHidden && 'invisible')}
    >
      {SHAPES.map(([each, Icon]) => {
        const name = t(`format_short.${FORMAT_NAMES[each]}`)
        return (
          <Radio.Root
            key={each}
            value={each}
            disabled={taken.includes(each)}
            aria-label={name}
            title={name}
            className="focus-ring grid h-7 w-6.5 cursor-pointer place-items-center rounded-medium text-on-surface-muted opacity-dim-1 transition-[color,opacity] hover:opacity-100 focus-visible:opacity-100 data-checked:text-main data-checked:opacity-100 data-disabled:cursor-not-allowed data-disabled:opacity-dim-3"
          >
            <Icon aria-hidden className="size-4" />
          </Radio.Root>
        )
      })}
    </RadioGroup>
  )
}

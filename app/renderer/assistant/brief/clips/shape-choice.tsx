/*
 * Offers the shapes of a clip in two ways: as a radio group for the one that it is made in, and as
 * toggle buttons for those in which it is made as well. Both draw from the same table, keep no
 * state and leave the change to their caller. A further shape is lit but disabled in the radio
 * group, so it cannot be chosen there a second time.
 */
import { Radio } from '@base-ui/react/radio'
import { RadioGroup } from '@base-ui/react/radio-group'
import { RectangleHorizontalIcon, RectangleVerticalIcon, SquareIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { cn } from '../../../design-system/index.ts'
import type { Aspect } from '../../../foundation/api/index.ts'
import { FORMAT_NAMES } from './choice-button.tsx'

/**
 * The order here is the order on the screen. Being constant, each shape keeps its literal type and
 * can look up its name.
 */
const SHAPES = [
  ['9:16', RectangleVerticalIcon],
  ['16:9', RectangleHorizontalIcon],
  ['1:1', SquareIcon],
] as const

type ShapeChoiceProps = {
  /** Of what, where it isn't the clip of its row */
  label?: string
  /** Missing where not all have the same one */
  shape?: Aspect
  /** Those in which the same clip is made as well */
  further?: Aspect[]
  /**
   * Hides the group but leaves its room, so that nothing beside it moves.
   */
  isHidden?: boolean
  onChoose: (shape: Aspect) => void
}

/** The shape in which a plan makes a clip. */
export function ShapeChoice({ label, shape, further = [], isHidden, onChoose }: ShapeChoiceProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  // Null means that none is chosen, while undefined would leave the group to keep a value of its
  // own. Null is also kept from onChoose, which gets real shapes only.
  return (
    <RadioGroup<Aspect | null>
      aria-label={label ?? t('facts.format')}
      value={shape ?? null}
      onValueChange={(next) => next && onChoose(next)}
      className={cn('flex', isHidden && 'invisible')}
    >
      {SHAPES.map(([each, Icon]) => {
        const name = t(`format_short.${FORMAT_NAMES[each]}`)
        // Lit like the chosen one, as it is made too, and its title says so.
        const isFurther = further.includes(each)
        const title = isFurther ? t('clips.shape_too', { shape: name }) : name
        return (
          <Radio.Root
            key={each}
            value={each}
            disabled={isFurther}
            aria-label={title}
            title={title}
            className={cn(
              'focus-ring grid h-7 w-6.5 cursor-pointer place-items-center rounded-medium text-on-surface-muted opacity-dim-1 transition-[color,opacity] hover:opacity-100 focus-visible:opacity-100 data-checked:text-main data-checked:opacity-100 data-disabled:cursor-default',
              isFurther && 'text-main opacity-100',
            )}
          >
            <Icon aria-hidden className="size-4" />
          </Radio.Root>
        )
      })}
    </RadioGroup>
  )
}

type FurtherShapesProps = {
  /** Of the first version */
  shape: Aspect
  further: Aspect[]
  /** Nothing where there would be too many clips */
  onChoose: (further: Aspect[]) => (() => void) | undefined
}

/** In which other shapes the same clip is made as well */
export function FurtherShapes({ shape, further, onChoose }: FurtherShapesProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief' })
  return (
    <div role="group" aria-label={t('clips.further')} className="flex flex-wrap gap-1.5">
      {SHAPES.filter(([each]) => each !== shape).map(([each, Icon]) => {
        const isChosen = further.includes(each)
        // Asked for while rendering, so onChoose must change nothing itself: it returns what a
        // click does, or nothing. With 9:16 first and 1:1 as further, the button for 16:9 asks for
        // 1:1 and 16:9, and that for 1:1 asks for an empty list.
        const toggle = onChoose(
          isChosen ? further.filter((other) => other !== each) : [...further, each],
        )
        // With aria-disabled instead of disabled, the button can still be focused, and a click on
        // it has no handler to run.
        return (
          <button
            key={each}
            type="button"
            aria-pressed={isChosen}
            aria-disabled={!toggle}
            className="focus-ring flex h-7 items-center gap-1.5 rounded-full border border-outline px-2.5 text-caption text-on-surface-muted transition-colors hover:text-on-surface aria-disabled:cursor-not-allowed aria-pressed:border-main aria-pressed:text-on-surface"
            onClick={toggle}
          >
            <Icon aria-hidden className="size-3.5" />
            {t(`format_short.${FORMAT_NAMES[each]}`)}
          </button>
        )
      })}
    </div>
  )
}

/*
 * Offers font families in a popover, each name written in its own face, with weights that fold out
 * below it. The family in use comes first and starts unfolded. A press on a name or a weight goes
 * to `choose`, which makes one report to the owner and closes the popover. Each row asks for its
 * font only once it has come into view, so opening the list does not request every family at once.
 */
import { loadFontFamilies } from '@kavrix/engine/fonts'
import { CheckIcon, ChevronDownIcon, ChevronRightIcon } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  cn,
  Popover,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
} from '../../design-system/index.ts'
import {
  defaultFontWeight,
  fontPickerFamilies,
  fontWeightNames,
  weightsOf,
  weightTextOf,
} from './font-choices.ts'

type FontPickerProps = {
  /** A family, or nothing where the selection has several. */
  value: string
  /**
   * `bold` and 700 mean the same here, and nothing is read as 400.
   */
  weight?: string | number
  onChange: (family: string) => void
  /**
   * Family and weight come in one call, without an `onChange` beside it, so the owner can make
   * them a single change.
   */
  onWeightChange: (family: string, weight: string) => void
  ariaLabel: string
  placeholder?: string
  compact?: boolean
  className?: string
}

export function FontPicker(props: FontPickerProps) {
  const { value, onChange, onWeightChange, ariaLabel, placeholder, compact, className } = props
  const [isOpen, setOpen] = useState(false)
  const weight = weightTextOf(props.weight)

  function choose(family: string, chosenWeight?: string): void {
    // A pressed weight is reported as it is. A pressed name keeps the present weight if the family
    // has it, and otherwise takes 400: from bold Poppins, Roboto reports the family alone, while
    // Bangers, which has no 700, reports `Bangers` with `400`.
    if (chosenWeight) onWeightChange(family, chosenWeight)
    else if (weightsOf(family).includes(weight)) onChange(family)
    else onWeightChange(family, defaultFontWeight)
    setOpen(false)
  }

  return (
    <Popover open={isOpen} onOpenChange={setOpen}>
      <PopoverTrigger
        aria-label={ariaLabel}
        className={cn(
          'focus-ring flex min-w-0 cursor-pointer items-center justify-between gap-1 rounded-large transition-colors hover:bg-wash/6',
          compact
            ? 'h-7 w-32 shrink-0 pr-1 pl-2 text-caption font-medium'
            : 'h-8 w-full border border-outline-field px-2.5 text-body-2',
          className,
        )}
      >
        <span className="truncate">{value || placeholder || ariaLabel}</span>
        <ChevronDownIcon className="size-3.5 shrink-0 text-on-surface-muted" />
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          aria-label={ariaLabel}
          align="start"
          collisionPadding={8}
          className="max-h-[min(420px,var(--available-height))] w-68 p-1"
        >
          {fontPickerFamilies.includes(value) && (
            <FamilyRows family={value} currentWeight={weight} onChoose={choose} />
          )}
          {fontPickerFamilies
            .filter((family) => family !== value)
            .map((family) => (
              <FamilyRows key={family} family={family} onChoose={choose} />
            ))}
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}

const ROW =
  'focus-ring flex h-8 cursor-pointer items-center rounded-large text-body-2 hover:bg-wash/6'

type FamilyRowsProps = {
  family: string
  /** Only the family in use has one. */
  currentWeight?: string
  /**
   * The weight is left out when the name itself is pressed, and `choose` then decides which one
   * applies.
   */
  onChoose: (family: string, weight?: string) => void
}

function FamilyRows({ family, currentWeight, onChoose }: FamilyRowsProps) {
  const { t } = useTranslation('editor')
  const isCurrent = currentWeight !== undefined
  // Only the starting state; after that the arrow button folds and unfolds the row.
  const [isExpanded, setExpanded] = useState(isCurrent)
  const ref = useFontOnceSeen(family)
  // A family with a single weight gets no arrow but a blank of the same width, which keeps the
  // names in line.
  const weights = weightsOf(family)
  // Quoted because family names may contain spaces. Until the font has loaded, the name is drawn
  // in the page's sans font.
  const fontFamily = `"${family}", var(--font-sans)`
  // Sets the family in use apart from the rest. While its weights are unfolded it is drawn twice,
  // above and below them.
  const divider = isCurrent && <hr className="my-1 border-outline" />
  return (
    <>
      <div ref={ref} className="flex">
        {weights.length > 1 ? (
          <button
            type="button"
            aria-label={`${t('captions_panel.toolbar.font_weight')}: ${family}`}
            aria-expanded={isExpanded}
            className={cn(ROW, 'w-7 shrink-0 justify-center text-on-surface-muted')}
            onClick={() => setExpanded(!isExpanded)}
          >
            <ChevronRightIcon
              className={cn('size-3.5 transition-transform', isExpanded && 'rotate-90')}
            />
          </button>
        ) : (
          <span className="w-7 shrink-0" />
        )}
        <button
          type="button"
          className={cn(ROW, 'min-w-0 flex-1 px-2')}
          style={{ fontFamily }}
          onClick={() => onChoose(family)}
        >
          <span className="truncate">{family}</span>
        </button>
      </div>
      {divider}
      {isExpanded && weights.length > 1 && (
        <>
          {weights.map((weight) => (
            <button
              key={weight}
              type="button"
              aria-pressed={weight === currentWeight}
              className={cn(
                ROW,
                'w-full justify-between pr-2 pl-12 aria-pressed:bg-main-container aria-pressed:text-on-main-container',
              )}
              style={{ fontFamily, fontWeight: weight }}
              onClick={() => onChoose(family, weight)}
            >
              {fontWeightNames[weight] ?? weight}
              {weight === currentWeight && <CheckIcon className="size-4" />}
            </button>
          ))}
          {divider}
        </>
      )}
    </>
  )
}

/**
 * Loads the family's font the first time the element holding the returned ref is seen. The ref
 * must be attached by the time effects run, or nothing is observed.
 */
function useFontOnceSeen(family: string) {
  const ref = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const observer = new IntersectionObserver((entries) => {
      // An observer also reports once when it starts, even for a row that is out of view, so being
      // called is not enough to load.
      if (!entries.some(({ isIntersecting }) => isIntersecting)) return
      observer.disconnect()
      // A family that does not load is still offered, in the page's own font.
      loadFontFamilies([family]).catch(() => {})
    })
    if (ref.current) observer.observe(ref.current)
    // Stops watching a row that goes away unseen, or whose family changes; the effect then starts
    // anew for the new family.
    return () => observer.disconnect()
  }, [family])
  return ref
}

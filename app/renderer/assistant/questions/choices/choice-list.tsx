/*
 * Shows the answers to a question in one of two forms. If all options name a family, they go to
 * the cards; otherwise they become rows, ordered and limited by the choice rules, with a free
 * number or a free colour added where the options allow it. Whichever control is used, the answer
 * reaches onPick as plain reply text. That text comes back as pickedReply, and the list works out
 * from it which control to mark.
 */
import { ClockIcon, CoinsIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Badge } from '../../../design-system/index.ts'
import { ChoiceButton } from './choice-button.tsx'
import { ChoiceCards } from './choice-cards.tsx'
import {
  beginsWithNumber,
  type ChoiceOption,
  type ChoiceRow,
  choiceRowsOf,
  customNumberUnitOf,
  familyChoicesOf,
  hexColorIn,
  withoutPriceSentence,
} from './choice-rules.ts'
import { CustomColorChoice, CustomNumberChoice } from './custom-choices.tsx'

type ChoiceListProps = {
  options: ChoiceOption[]
  isActive: boolean
  pickedReply: string | null
  numberLimit: number
  onPick: (reply: string) => void
}

export function ChoiceList({
  options,
  isActive,
  pickedReply,
  numberLimit,
  onPick,
}: ChoiceListProps) {
  // Stays above the early return below, because hooks have to run in the same order on each
  // render.
  const { t } = useTranslation('assistant')
  const families = familyChoicesOf(options)
  if (families) {
    return (
      <ChoiceCards
        choices={families}
        isActive={isActive}
        pickedReply={pickedReply}
        onPick={onPick}
      />
    )
  }

  // Holds a picked reply that matches none of the options, and is empty otherwise. With 3, 5 and
  // 10 clips on offer, "7 clips" lands here and, as it begins with a number, marks the custom
  // number button.
  const ownReply = options.some(({ reply }) => reply === pickedReply) ? '' : (pickedReply ?? '')
  const unit = customNumberUnitOf(options)
  // A colour of one's own is offered as soon as one option has a colour, and the first such colour
  // is where the picker starts.
  const seed = options.find(({ color }) => color)?.color
  return (
    <div
      data-testid="assistant-choices"
      data-active={isActive}
      className="grid gap-2 @md:grid-cols-2"
    >
      {choiceRowsOf(options, numberLimit).map((row, index) => (
        <ChoiceButton
          key={index}
          data-testid="assistant-choice"
          data-recommended={row.isRecommended}
          disabled={!isActive}
          isPicked={row.option.reply === pickedReply}
          color={row.option.color}
          onClick={() => onPick(row.option.reply)}
        >
          <ChoiceText {...row} />
        </ChoiceButton>
      ))}
      {unit && (
        <CustomNumberChoice
          unit={unit}
          max={numberLimit}
          isActive={isActive}
          picked={beginsWithNumber(ownReply) ? ownReply : null}
          onConfirm={onPick}
        />
      )}
      {seed && (
        <CustomColorChoice
          initialColor={seed}
          isActive={isActive}
          picked={hexColorIn(ownReply)}
          onConfirm={(hex) => onPick(t('choices.custom_color.reply', { hex }))}
        />
      )}
    </div>
  )
}

/**
 * With a level, the translated name replaces the option's label and two badges give cost and time.
 * The detail then loses its closing price sentence, which would say the same again. Without a
 * level, label and detail appear as they came.
 */
function ChoiceText({ option: { label, detail }, isRecommended, level }: ChoiceRow) {
  const { t } = useTranslation('assistant', { keyPrefix: 'choices' })
  return (
    <>
      <span className="flex flex-wrap items-center gap-1.5">
        <span className="mr-0.5">{level ? t(`price.${level}.name`) : label}</span>
        {isRecommended && (
          <Badge variant="tinted" intent="main" className="font-semibold">
            {t('recommended')}
          </Badge>
        )}
      </span>
      {detail && (
        <span className="text-caption font-normal text-on-surface-muted">
          {level ? withoutPriceSentence(detail) : detail}
        </span>
      )}
      {level && (
        <span className="mt-0.5 flex flex-wrap gap-1.5 *:font-medium">
          <Badge variant="tinted" data-testid="assistant-choice-price">
            <CoinsIcon aria-hidden />
            {t(`price.${level}.cost`)}
          </Badge>
          <Badge variant="tinted" data-testid="assistant-choice-price">
            <ClockIcon aria-hidden />
            {t(`price.${level}.time`)}
          </Badge>
        </span>
      )}
    </>
  )
}

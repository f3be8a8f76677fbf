/*
 * Lays out edit style families as a grid of buttons, each with a sample, a name and perhaps a
 * detail. A click hands the option's reply to onPick, and the same reply text, coming back as
 * pickedReply, marks the card. Nothing is remembered here, so the mark appears when the parent
 * renders again with the new value.
 */
import { cn } from '../../../design-system/index.ts'
import { OPTION_LOOK, PickedMark } from '../../cards/index.ts'
import { EditStyleSample, useFamilyTexts } from '../../edit-styles/index.ts'
import type { FamilyChoice } from './choice-rules.ts'

type ChoiceCardsProps = {
  choices: readonly FamilyChoice[]
  isActive: boolean
  pickedReply: string | null
  onPick: (reply: string) => void
}

/** The families of edit styles side by side, each with its sample. */
export function ChoiceCards({ choices, isActive, pickedReply, onPick }: ChoiceCardsProps) {
  return (
    <div
      data-testid="assistant-choices"
      data-active={isActive}
      className="grid grid-cols-2 gap-2 @md:grid-cols-3 @xl:grid-cols-4"
    >
      {choices.map((choice, index) => {
        const { family, option } = choice
        // Cards are matched by reply and not by family, so two options with the same reply would
        // both be marked.
        const isPicked = option.reply === pickedReply
        return (
          <button
            key={index}
            type="button"
            data-testid="assistant-family-choice"
            data-family={family}
            disabled={!isActive}
            aria-pressed={isPicked}
            className={cn(OPTION_LOOK, 'flex flex-col items-center gap-1.5 p-2 text-center')}
            onClick={() => onPick(option.reply)}
          >
            <EditStyleSample family={family} className="w-18" />
            <FamilyLabel {...choice} />
            {isPicked && <PickedMark className="absolute top-1.5 right-1.5" />}
          </button>
        )
      })}
    </div>
  )
}

/**
 * The name comes from the family's texts and the option's own label is not shown: an option
 * labelled "Surprise me" in the family auto reads "You pick".
 */
function FamilyLabel({ family, option }: FamilyChoice) {
  const { name, detail } = useFamilyTexts()(family, option.detail)
  return (
    <span className="flex flex-col gap-0.5 wrap-anywhere">
      <span className="text-body-2 font-semibold">{name}</span>
      {detail && <span className="text-small text-on-surface-muted">{detail}</span>}
    </span>
  )
}

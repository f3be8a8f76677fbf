/*
 * Lets somebody answer with a number or colour that is not among the options. Both variants hold
 * their own draft and share one popover form, to which they pass a finished answer, or null while
 * the draft cannot be sent. Submitting closes the popover and hands the answer to onConfirm. What
 * shows on the button afterwards is picked, which comes from the parent and not from the draft.
 */
import { MinusIcon, PlusIcon } from 'lucide-react'
import { type ReactNode, type RefObject, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  ColorPicker,
  IconButton,
  Popover,
  PopoverCloseButton,
  PopoverContent,
  PopoverPortal,
  PopoverTrigger,
  TextField,
} from '../../../design-system/index.ts'
import { ChoiceButton } from './choice-button.tsx'
import { normalizeHexColor, ownNumberReply } from './choice-rules.ts'

const CUSTOM_NUMBER_MIN = 1
const CUSTOM_NUMBER_PLACEHOLDER = 15
const DEFAULT_CUSTOM_COLOR = '#E11D48'

/**
 * Shared with the parent list: picked is the answer already given, null if it was another one, and
 * onConfirm takes the finished text.
 */
type Answering = { isActive: boolean; picked: string | null; onConfirm: (answer: string) => void }

type CustomChoiceProps = Answering & {
  kind: 'custom_number' | 'custom_color'
  /** Null while the form holds nothing that can be sent. */
  answer: string | null
  /** What has the keyboard at first; without it, the first control. */
  field?: RefObject<HTMLInputElement | null>
  children: ReactNode
}

function CustomChoice({
  kind,
  answer,
  field,
  isActive,
  picked,
  onConfirm,
  children,
}: CustomChoiceProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'choices' })
  const [isOpen, setOpen] = useState(false)
  // Needs both flags, so the popover closes as soon as the question stops being active, whatever
  // isOpen says.
  return (
    <Popover open={isOpen && isActive} onOpenChange={setOpen}>
      <PopoverTrigger asChild disabled={!isActive}>
        <ChoiceButton
          data-testid={`assistant-choice-${kind.replace('_', '-')}`}
          isPicked={picked !== null}
          color={kind === 'custom_color' ? picked : null}
          icon={<PlusIcon aria-hidden className="size-4.5 text-on-surface-muted" />}
        >
          {picked ?? t(`${kind}.label`)}
        </ChoiceButton>
      </PopoverTrigger>
      <PopoverPortal>
        <PopoverContent
          side="top"
          variant="menu"
          aria-label={t(`${kind}.title`)}
          className="w-68 p-4"
          initialFocus={field}
        >
          <form
            className="flex flex-col gap-3"
            onSubmit={(event) => {
              // Without this the browser would submit the form itself and load a page.
              event.preventDefault()
              // React passes events up through portals to the parents in the component tree, so a
              // form around the question would otherwise receive this submit as well.
              event.stopPropagation()
              // Keeps a null draft from onConfirm, which takes a string.
              if (!answer) return
              setOpen(false)
              onConfirm(answer)
            }}
          >
            <h3 className="pr-8 text-body-2 font-semibold">{t(`${kind}.title`)}</h3>
            {children}
            <Button type="submit" size="sm" disabled={!answer}>
              {t(`${kind}.confirm`)}
            </Button>
          </form>
          <PopoverCloseButton aria-label={t(`${kind}.close`)} />
        </PopoverContent>
      </PopoverPortal>
    </Popover>
  )
}

export function CustomNumberChoice({
  unit,
  max,
  ...answering
}: Answering & { unit: string; max: number }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'choices.custom_number' })
  const field = useRef<HTMLInputElement>(null)
  // Stays empty until something is typed or stepped, so that the placeholder can show. With a max
  // of 1, clearing the field brings the 1 back.
  const [typed, setText] = useState('')
  // The only number that can be asked for stands there already.
  const text = typed || (max === CUSTOM_NUMBER_MIN ? String(max) : '')
  const value = text === '' ? null : Number(text)
  const placeholder = Math.min(CUSTOM_NUMBER_PLACEHOLDER, max)
  // Numbers above the limit are left standing with an error instead of being corrected while
  // somebody types. The answer is null meanwhile, and a typed 0 gives no answer either.
  const isTooMany = value !== null && value > max
  // An empty field counts from the placeholder: with a max of 30, plus gives 16 and minus 14. The
  // result is held between 1 and max, so one step down from a typed 50 lands on 30.
  const step = (by: number) =>
    setText(String(Math.min(max, Math.max(CUSTOM_NUMBER_MIN, (value ?? placeholder) + by))))
  return (
    <CustomChoice
      kind="custom_number"
      answer={value && !isTooMany ? ownNumberReply(value, unit) : null}
      field={field}
      {...answering}
    >
      <div className="flex gap-2">
        <IconButton
          size="sm"
          aria-label={t('decrease')}
          disabled={value !== null && value <= CUSTOM_NUMBER_MIN}
          onClick={() => step(-1)}
        >
          <MinusIcon />
        </IconButton>
        <TextField
          ref={field}
          inputSize="sm"
          inputMode="numeric"
          className="text-center tabular-nums"
          aria-label={t('title')}
          aria-invalid={isTooMany}
          state={isTooMany ? 'error' : undefined}
          placeholder={String(placeholder)}
          value={text}
          onFocus={(event) => event.currentTarget.select()}
          onValueChange={(next) => setText(next.replace(/\D/g, ''))}
        />
        <IconButton
          size="sm"
          aria-label={t('increase')}
          disabled={value !== null && value >= max}
          onClick={() => step(1)}
        >
          <PlusIcon />
        </IconButton>
      </div>
      {isTooMany ? (
        <p role="alert" className="text-caption text-error">
          {t('too_many', { max })}
        </p>
      ) : (
        <p className="text-caption text-on-surface-muted">{t('limit', { max })}</p>
      )}
    </CustomChoice>
  )
}

/**
 * Two states are needed: text is what stands in the field, perhaps half typed, while color stays
 * the last complete colour for the picker and the swatch. The answer is taken from text, so an
 * unfinished entry cannot be sent.
 */
export function CustomColorChoice({
  initialColor,
  ...answering
}: Answering & { initialColor: string }) {
  const { t } = useTranslation('assistant', { keyPrefix: 'choices.custom_color' })
  // Read on the first render only; a later change of initialColor does not replace a colour chosen
  // here. An initial value that is not six hex digits gives way to the default.
  const [color, setColor] = useState(normalizeHexColor(initialColor) ?? DEFAULT_CUSTOM_COLOR)
  const [text, setText] = useState(color)
  // Picker and field both write through here, which keeps them in step. Typing "#12" changes the
  // text alone; "e11d48" shows as "E11D48" and sets the colour to "#E11D48".
  const take = (typed: string) => {
    setText(typed.toUpperCase())
    setColor(normalizeHexColor(typed) ?? color)
  }
  return (
    <CustomChoice kind="custom_color" answer={normalizeHexColor(text)} {...answering}>
      <ColorPicker value={color} showInputs={false} className="w-full" onChange={take} />
      <div className="flex gap-2">
        <span
          aria-hidden
          className="size-9 shrink-0 rounded-field border border-outline"
          style={{ backgroundColor: color }}
        />
        <TextField
          inputSize="sm"
          spellCheck={false}
          aria-label={t('hex')}
          value={text}
          onValueChange={take}
        />
      </div>
    </CustomChoice>
  )
}

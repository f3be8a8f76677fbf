/*
 * Carries the facts about one form field from FormField to the label, control and messages inside
 * it through a context. FormField merges its props with those of a field around it, and
 * FormFieldProvider adds the label id and keeps the list of messages shown. Each FieldMessage
 * registers its id when mounted and takes it back when unmounted; the joined ids become the
 * control's description. Labels and messages need a field and throw without one, while controls
 * may stand alone.
 */
import {
  type ComponentProps,
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useId,
  useMemo,
  useState,
} from 'react'

import { Slot } from '../slot.tsx'
import { cn } from '../variants.ts'

export type FieldState = 'error' | 'alert' | 'success'

export type FieldContextValue = {
  id: string
  labelId: string
  name?: string
  disabled: boolean
  readOnly: boolean
  state?: FieldState
  isRequired: boolean
  isInvalid: boolean
  /**
   * Whether this field itself stands inside another field.
   */
  isWrapped: boolean
  /** The ids of the messages now shown. */
  description?: string
  onMessageIdAdd: (id: string) => void
  onMessageIdRemove: (id: string) => void
}

const FieldContext = createContext<FieldContextValue | undefined>(undefined)

export function useField(): FieldContextValue {
  const field = useContext(FieldContext)
  // Thrown early, so a label or message outside a field fails on render and not by pointing at
  // nothing.
  if (!field) throw new Error('useField must be used within a FormField provider')
  return field
}

/** The field a control may stand in; outside of one nothing is set. */
export function useOptionalField(): Partial<FieldContextValue> {
  const field = useContext(FieldContext)
  // Spreading undefined adds nothing, so outside a field only isWrapped is set. It also replaces
  // the context's own isWrapped: here it tells whether the caller stands in a field, not whether
  // that field is nested.
  return { ...field, isWrapped: field !== undefined }
}

export type FormFieldProviderProps = Pick<
  FieldContextValue,
  'id' | 'name' | 'disabled' | 'readOnly' | 'state' | 'isRequired' | 'isWrapped'
> & { children: ReactNode }

export function FormFieldProvider({
  id,
  name,
  disabled,
  readOnly,
  state,
  isRequired,
  isWrapped,
  children,
}: FormFieldProviderProps) {
  const labelId = `:form-field-label-${useId()}`
  const [messageIds, setMessageIds] = useState<readonly string[]>([])
  // The updater form lets several messages register in one commit without losing an id. The
  // callback must also keep its identity: FieldMessage's effect depends on it, and a new one after
  // each added id would run that effect again without end.
  const onMessageIdAdd = useCallback((added: string) => setMessageIds((ids) => [...ids, added]), [])
  const onMessageIdRemove = useCallback(
    (removed: string) => setMessageIds((ids) => ids.filter((other) => other !== removed)),
    [],
  )
  // With no messages the empty string turns into undefined, so that aria-describedby is left off
  // the control.
  const description = messageIds.join(' ') || undefined
  // Memoised so that the label, control and messages re-render for a change in the field, not for
  // each render of the provider.
  const value = useMemo(
    () => ({
      id,
      labelId,
      name,
      disabled,
      readOnly,
      state,
      isRequired,
      isInvalid: state === 'error',
      isWrapped,
      description,
      onMessageIdAdd,
      onMessageIdRemove,
    }),
    [
      id,
      labelId,
      name,
      disabled,
      readOnly,
      state,
      isRequired,
      isWrapped,
      description,
      onMessageIdAdd,
      onMessageIdRemove,
    ],
  )
  return <FieldContext value={value}>{children}</FieldContext>
}

export type FormFieldProps = ComponentProps<'div'> & {
  name?: string
  state?: FieldState
  disabled?: boolean
  readOnly?: boolean
  isInvalid?: boolean
  isRequired?: boolean
  asChild?: boolean
}

/** Ties a control to its label, its messages and its state. */
export function FormField({
  id,
  name,
  state,
  disabled = false,
  readOnly = false,
  isInvalid = false,
  isRequired = false,
  asChild = false,
  className,
  ...rest
}: FormFieldProps) {
  const outer = useOptionalField()
  const generatedId = `:form-field-${useId()}`
  const Frame = asChild ? Slot : 'div'
  // The flags are joined by "or": an inner field can add disabled, readOnly or isRequired but
  // cannot lift what the outer one sets. The name is inherited when missing. The id and state are
  // not, so two nested fields never share an id by default. isInvalid wins over state: isInvalid
  // with state 'success' gives 'error'.
  return (
    <FormFieldProvider
      id={id ?? generatedId}
      name={name ?? outer.name}
      disabled={disabled || outer.disabled === true}
      readOnly={readOnly || outer.readOnly === true}
      isRequired={isRequired || outer.isRequired === true}
      state={isInvalid ? 'error' : state}
      isWrapped={outer.isWrapped === true}
    >
      <Frame className={cn('flex flex-col gap-1', className)} {...rest} />
    </FormFieldProvider>
  )
}

export function FieldLabel({ className, children, ...rest }: ComponentProps<'label'>) {
  const { id, labelId, isRequired, disabled } = useField()
  // The star is hidden from assistive technology and so stays out of the control's accessible
  // name.
  return (
    <label
      id={labelId}
      htmlFor={id}
      className={cn(
        'text-body-2 font-medium text-on-surface',
        disabled && 'text-on-surface-muted',
        className,
      )}
      {...rest}
    >
      {children}
      {isRequired && (
        <span aria-hidden className="ml-0.5 text-error">
          *
        </span>
      )}
    </label>
  )
}

const MESSAGE_COLOURS = {
  error: 'text-error',
  alert: 'text-on-alert-container',
  success: 'text-success',
}

/** A help or error text; while shown, the field's control is described by it. */
export function FieldMessage({ id, className, ...rest }: ComponentProps<'p'>) {
  const { state, onMessageIdAdd, onMessageIdRemove } = useField()
  const generatedId = useId()
  const messageId = id ?? generatedId
  // Runs after the message is in the page, so the control gets the id in a second render. If the
  // id changes, the cleanup removes the old one before the new one is added at the end of the
  // list.
  useEffect(() => {
    onMessageIdAdd(messageId)
    return () => onMessageIdRemove(messageId)
  }, [messageId, onMessageIdAdd, onMessageIdRemove])
  return (
    <p
      id={messageId}
      className={cn(
        'text-caption text-on-surface-muted',
        state && MESSAGE_COLOURS[state],
        className,
      )}
      {...rest}
    />
  )
}

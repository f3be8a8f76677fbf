/*
 * Renders a Base UI select whose items array serves twice: Root uses it to show the chosen item's
 * label in the trigger, and the popup maps it to rows. Ids, state and descriptions come from the
 * surrounding form field unless props supply them. A pick travels from the row through Root's
 * onValueChange to the caller's onChange.
 */
import { Select as HeadlessSelect } from '@base-ui/react/select'
import { CheckIcon, ChevronDownIcon } from 'lucide-react'
import type { ComponentProps, ReactNode } from 'react'

import { Icon } from '../icon.tsx'
import { menuPanelVariants, menuRowVariants } from '../overlay/menu-look.ts'
import { fieldButtonVariants } from './field-button.ts'
import { useOptionalField } from './form-field.tsx'

export type SelectItem<Value extends string> = {
  /**
   * Doubles as the React key of its row, so two items in one list must not share a value.
   */
  value: Value
  label: ReactNode
  disabled?: boolean
}

/**
 * The button's own value, onChange and children have other meanings here and are removed; what
 * remains is spread on the trigger after the field's aria attributes, so a caller's attribute
 * wins.
 */
export type SelectProps<Value extends string> = Omit<
  ComponentProps<'button'>,
  'value' | 'onChange' | 'children'
> & {
  items: readonly SelectItem<Value>[]
  /**
   * Undefined leaves the selection to Base UI, while null is a controlled "nothing chosen" that
   * shows the placeholder.
   */
  value?: Value | null
  onChange?: (value: Value) => void
  placeholder?: ReactNode
}

/** One choice from a list that opens from a field. */
export function Select<Value extends string>({
  items,
  value,
  onChange,
  placeholder,
  id,
  name,
  disabled,
  className,
  ...rest
}: SelectProps<Value>) {
  // Read without a guard because it returns an object outside a form field too. The id and name
  // props beat the field's, but disabled is combined: either source can disable the select.
  const field = useOptionalField()
  return (
    <HeadlessSelect.Root<Value>
      items={items}
      value={value}
      onValueChange={(next) => {
        // Base UI reports null for a cleared selection; dropping it keeps onChange's promise of a
        // real Value.
        if (next !== null) onChange?.(next)
      }}
      id={id ?? field.id}
      name={name ?? field.name}
      disabled={disabled || field.disabled}
      readOnly={field.readOnly}
      required={field.isRequired}
    >
      <HeadlessSelect.Trigger
        aria-labelledby={field.labelId}
        aria-describedby={field.description}
        aria-invalid={field.isInvalid}
        className={fieldButtonVariants({ className })}
        {...rest}
      >
        <HeadlessSelect.Value
          placeholder={placeholder}
          className="truncate data-placeholder:text-on-surface-muted"
        />
        <HeadlessSelect.Icon className="text-on-surface-muted transition-transform duration-150 data-popup-open:rotate-180">
          <Icon size="sm">
            <ChevronDownIcon />
          </Icon>
        </HeadlessSelect.Icon>
      </HeadlessSelect.Trigger>
      <HeadlessSelect.Portal>
        <HeadlessSelect.Positioner
          alignItemWithTrigger={false}
          sideOffset={4}
          collisionPadding={8}
          className="z-dropdown"
        >
          <HeadlessSelect.Popup
            data-popover=""
            className={menuPanelVariants({ className: 'min-w-(--anchor-width)' })}
          >
            {items.map((item) => (
              <HeadlessSelect.Item
                key={item.value}
                value={item.value}
                disabled={item.disabled}
                className={menuRowVariants()}
              >
                <HeadlessSelect.ItemText className="flex-1">{item.label}</HeadlessSelect.ItemText>
                <HeadlessSelect.ItemIndicator className="text-main-variant">
                  <CheckIcon />
                </HeadlessSelect.ItemIndicator>
              </HeadlessSelect.Item>
            ))}
          </HeadlessSelect.Popup>
        </HeadlessSelect.Positioner>
      </HeadlessSelect.Portal>
    </HeadlessSelect.Root>
  )
}

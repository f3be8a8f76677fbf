/*
 * Building blocks shared by the publish forms: a labelled field with its message, a two-column
 * row, a category select and a checkbox card. They keep no state; values come in through props and
 * changes go out through onChange. The category select is itself built on the labelled field, so
 * its error looks like that of the others.
 */
import { CircleAlertIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import {
  Checkbox,
  cn,
  FieldLabel,
  FieldMessage,
  FormField,
  Select,
} from '../../design-system/index.ts'
import { type Category, YOUTUBE_CATEGORY_IDS } from '../publications/index.ts'

export type PublishFormFieldProps = {
  label: string
  isRequired?: boolean
  /**
   * false is accepted so that callers can write a condition followed by && and the text.
   */
  error?: string | false
  hint?: string | false
  children: ReactNode
}

/**
 * An error marks the field invalid and takes the place of the hint; the two are not shown
 * together.
 */
export function PublishFormField({
  label,
  isRequired,
  error,
  hint,
  children,
}: PublishFormFieldProps) {
  return (
    <FormField isRequired={isRequired} isInvalid={Boolean(error)} className="min-w-0">
      <FieldLabel>{label}</FieldLabel>
      {children}
      {(error || hint) && (
        <FieldMessage className="flex items-center gap-1">
          {error && <CircleAlertIcon aria-hidden className="size-3.5 shrink-0" />}
          {error || hint}
        </FieldMessage>
      )}
    </FormField>
  )
}

/**
 * Aligned at the top, so a message under one field does not move its neighbour.
 */
export function FieldPair({ children }: { children: ReactNode }) {
  return <div className="grid grid-cols-2 items-start gap-4">{children}</div>
}

export type CategoryFieldProps = {
  label: string
  value: Category | undefined
  onChange: (category: Category) => void
  /**
   * Holds back the error for a missing category until the form has been submitted.
   */
  isSubmitted: boolean
}

export function CategoryField({ label, value, onChange, isSubmitted }: CategoryFieldProps) {
  const { t } = useTranslation('editor', { keyPrefix: 'export_form' })
  // Object.keys is typed as plain strings, hence the cast. The order of the keys is the order of
  // the options.
  const categories = Object.keys(YOUTUBE_CATEGORY_IDS) as Category[]
  return (
    <PublishFormField
      label={label}
      isRequired
      error={isSubmitted && !value && t('validation_required')}
    >
      <Select
        items={categories.map((category) => ({
          value: category,
          label: t(`category_${category}`),
        }))}
        value={value ?? null}
        onChange={onChange}
        placeholder={t('social_form_category_placeholder')}
      />
    </PublishFormField>
  )
}

export type OptionCheckCardProps = {
  label: string
  hint?: string
  checked: boolean
  onChange: (isChecked: boolean) => void
}

/**
 * The whole card is a label around its checkbox, so a click on the text or the hint toggles it as
 * well.
 */
export function OptionCheckCard({ label, hint, checked, onChange }: OptionCheckCardProps) {
  return (
    <label
      className={cn(
        'hover-overlay flex cursor-pointer items-start gap-3 rounded-extra-large border border-outline p-3',
        checked && 'border-main/50',
      )}
    >
      <Checkbox checked={checked} onCheckedChange={onChange} className="mt-0.5" />
      <span className="min-w-0">
        <span className="block text-body-2 font-medium">{label}</span>
        {hint && <span className="block text-caption text-on-surface-muted">{hint}</span>}
      </span>
    </label>
  )
}

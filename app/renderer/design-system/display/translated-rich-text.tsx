import type { ParseKeys } from 'i18next'
import type { ReactElement } from 'react'
import { Trans } from 'react-i18next'

export type TranslatedRichTextProps = {
  /** A key with its namespace, such as `common:terms`. */
  textKey: ParseKeys
  /** The element that each tag of the text stands for. */
  elements: Record<string, ReactElement>
  values?: Record<string, string | number>
  count?: number
}

/** A translation whose tags become elements: links, emphasis. */
export function TranslatedRichText({ textKey, elements, values, count }: TranslatedRichTextProps) {
  // Checked above; the library's own look-up of every key is too much for the compiler.
  return (
    <Trans
      i18nKey={textKey as 'common:close'}
      components={elements}
      values={values}
      count={count}
    />
  )
}

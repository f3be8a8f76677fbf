import { type KeyboardEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TextField } from '../../../design-system/index.ts'
import { LONGEST_TITLE } from '../../../foundation/api/index.ts'

type ClipTitleProps = { title: string; onWrite: (title: string) => void }

/** What a clip will be called, to write over it */
export function ClipTitle({ title, onWrite }: ClipTitleProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  const [written, setWritten] = useState<string>()
  const press = (event: KeyboardEvent<HTMLInputElement>): void => {
    if (event.nativeEvent.isComposing) return
    if (event.key === 'Enter') event.currentTarget.blur()
    if (event.key === 'Escape') setWritten(undefined)
  }
  const end = (): void => {
    if (written !== undefined) onWrite(written)
    setWritten(undefined)
  }
  return (
    <TextField
      className="h-8 border-outline shadow-none"
      aria-label={t('called')}
      value={written ?? title}
      maxLength={LONGEST_TITLE}
      onValueChange={setWritten}
      onKeyDown={press}
      onBlur={end}
    />
  )
}

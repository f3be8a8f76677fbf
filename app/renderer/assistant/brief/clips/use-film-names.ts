import { useTranslation } from 'react-i18next'

import type { Conversation } from '../../../foundation/api/index.ts'
import { fileTitleOf } from '../../resources/index.ts'

/** The films that a clip shows, as its row tells them; nothing where all rows are of the same one */
export type FilmNames = (films?: string[]) => string | undefined

/** Names for the films of all clips that a card lists */
export function useFilmNames(listed: string[], media: Conversation['media'] = {}): FilmNames {
  const { t } = useTranslation('assistant')
  if (new Set(listed).size < 2) return () => undefined
  return (films = []) =>
    [...new Set(films)]
      .map((id) => fileTitleOf(media[id]?.fileName || t('chip.unnamed')))
      .join(', ')
}

import { useTranslation } from 'react-i18next'

import { Spinner } from '../../../design-system/index.ts'

type CatalogNoteProps = {
  query: { isLoading: boolean; isError: boolean; data: unknown }
  /** Given when there is nothing to list. */
  emptyText: string | undefined
}

/** What stands in place of a list that is on its way, did not come, or came empty. */
export function CatalogNote({ query, emptyText }: CatalogNoteProps) {
  const { t } = useTranslation('editor')
  const look = 'grid place-items-center py-10 text-center text-body-2 text-on-surface-muted'
  if (query.isLoading) {
    return (
      <div className={look}>
        <Spinner />
      </div>
    )
  }
  if (query.data !== undefined) return emptyText && <p className={look}>{emptyText}</p>
  return (
    query.isError && (
      <p role="alert" className={look}>
        {t('assets_sidebar.fetch_error')}
      </p>
    )
  )
}

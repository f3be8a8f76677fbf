import { useTranslation } from 'react-i18next'

import { Button } from '../../../design-system/index.ts'
import { StockError } from '../../../foundation/api/index.ts'
import type { TranslationKey } from '../../../foundation/locale/index.ts'

const SEARCH_ERRORS: Record<string, TranslationKey> = {
  TooManyStockRequestsException: 'editor:assets_sidebar.rate_limited',
  StockProviderRateLimitedException: 'editor:assets_sidebar.rate_limited',
  StockProviderUnavailableException: 'editor:assets_sidebar.unavailable',
}

const IMPORT_ERRORS: Record<string, TranslationKey> = {
  StockAssetNotFoundException: 'editor:assets_sidebar.import_not_found',
  StockAssetTooLargeException: 'editor:assets_sidebar.import_too_large',
  TooManyStockRequestsException: 'editor:assets_sidebar.import_rate_limited',
  StockProviderRateLimitedException: 'editor:assets_sidebar.import_rate_limited',
  StockProviderUnavailableException: 'editor:assets_sidebar.unavailable',
}

const codeOf = (error: unknown): string => (error instanceof StockError ? error.code : '')

const stockSearchErrorText = (error: unknown): TranslationKey =>
  SEARCH_ERRORS[codeOf(error)] ?? 'editor:assets_sidebar.fetch_error'

export const stockImportErrorText = (error: unknown): TranslationKey =>
  IMPORT_ERRORS[codeOf(error)] ?? 'editor:assets_sidebar.import_failed'

export function PanelErrorAlert({ error, onRetry }: { error: unknown; onRetry: () => void }) {
  const { t } = useTranslation()
  return (
    <div
      role="alert"
      className="flex min-h-26 w-full flex-col items-center justify-center gap-2 rounded-large border border-dashed border-outline p-3 text-center text-caption text-on-surface-muted"
    >
      {t(stockSearchErrorText(error))}
      <Button variant="tinted" intent="basic" size="sm" onClick={onRetry}>
        {t('editor:assets_sidebar.retry')}
      </Button>
    </div>
  )
}

import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { showToast } from '../../../design-system/index.ts'
import type { StockAsset } from '../../../foundation/api/index.ts'
import { insertFramePlaceholder, insertMediaAtPlayhead } from '../../commands/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { stockImportErrorText } from './stock-errors.tsx'

const frameKeyOf = (shapeType: string) => `frame:${shapeType}`

/** Puts stock and frames at the playhead; what is on its way is not started again. */
export function useAssetInsertion(host: EditorHost) {
  const { t } = useTranslation()
  const running = useRef(new Set<string>())
  const [busyKeys, setBusyKeys] = useState<ReadonlySet<string>>(new Set())

  function runOnce(key: string, task: () => Promise<void>): void {
    const keys = running.current
    if (keys.has(key)) return
    setBusyKeys(new Set(keys.add(key)))
    host.run(() =>
      task().finally(() => {
        keys.delete(key)
        setBusyKeys(new Set(keys))
      }),
    )
  }

  async function addStock(asset: StockAsset): Promise<void> {
    try {
      const assetId = await host.media.processing(() => host.media.uploads.importStock(asset))
      insertMediaAtPlayhead(host, assetId)
    } catch (error) {
      // The editor was closed meanwhile.
      if (error instanceof DOMException && error.name === 'AbortError') return
      showToast({
        status: 'error',
        title: t('editor:assets_sidebar.import_failed_title'),
        description: t(stockImportErrorText(error)),
      })
    }
  }

  return {
    isStockBusy: (asset: StockAsset) => busyKeys.has(asset.id),
    isFrameBusy: (shapeType: string) => busyKeys.has(frameKeyOf(shapeType)),
    insertStock: (asset: StockAsset) => runOnce(asset.id, () => addStock(asset)),
    insertFrame: (shapeType: string) =>
      runOnce(frameKeyOf(shapeType), () => insertFramePlaceholder(host, shapeType)),
  }
}

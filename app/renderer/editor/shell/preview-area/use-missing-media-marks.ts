/*
 * Sorts the session's missing media into items without a picture and items without sound, and
 * words the reason for each item. The result is memoized on the missing uses, the failures and the
 * translation; without a session both sets are empty.
 */
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'

import type { EditorHost, MissingMediaMarks } from '../../host/index.ts'

export function useMissingMediaMarks({ editor, mediaFailures }: EditorHost): MissingMediaMarks {
  const { t } = useTranslation('native-editor')
  const uses = editor?.getMissingMedia()
  return useMemo(() => {
    const blank = new Set<string>()
    const silentAssets = new Map<string, string>()
    for (const { use, itemId, assetId } of uses ?? []) {
      if (use === 'audio') silentAssets.set(itemId, assetId)
      else blank.add(itemId)
    }
    // An item that lacks both picture and sound gets the picture text, as that is checked first.
    // An item in neither set gets no title.
    function title(itemId: string): string | undefined {
      if (blank.has(itemId)) return t('missing_media.picture')
      if (!silentAssets.has(itemId)) return undefined
      // The failure is looked up by asset, not by item, since several items can use one file.
      // Without a matching failure the general audio text is used.
      const failure = mediaFailures.find(({ assetId }) => assetId === silentAssets.get(itemId))
      return failure?.code === 'undecodable-audio'
        ? t('missing_media.audio_undecodable', { codec: failure.codec ?? '?' })
        : t('missing_media.audio')
    }
    return { blank, silent: new Set(silentAssets.keys()), title }
  }, [uses, mediaFailures, t])
}

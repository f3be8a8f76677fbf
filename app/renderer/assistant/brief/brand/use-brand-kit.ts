import { queryOptions, useMutation, useQuery, useQueryClient } from '@tanstack/react-query'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import {
  assistantQueryKeys,
  isUploadFailed,
  isUploadReady,
  useAssistantUploads,
} from '../../../features/conversations/index.ts'
import { type BrandRecord, type Domain, useDomain } from '../../../foundation/api/index.ts'
import { type BrandFileSlot, type BrandKit, brandKitOf, brandRecordOf } from './brand-kit.ts'
import { brandThumbnailOf } from './brand-pictures.ts'
import { rememberBrandFile } from './remembered-brand-files.ts'

/** The thumbnail is missing while it is being made. */
type PendingFile = {
  slot: BrandFileSlot
  itemId: string
  name: string
  thumbnailUrl?: string | null
}

/** Uploads that are to be the logo: a job may be asked for before the saved brand knows them. */
const logoItemIds = new Set<string>()
export const isLogoUpload = ({ id }: { id: string }): boolean => logoItemIds.has(id)

const savedBrandOptions = (domain: Domain) =>
  queryOptions({
    queryKey: assistantQueryKeys.savedBrand(),
    queryFn: () => domain.getAssistantContext().getBrand(),
  })

const useSavedBrand = () => useQuery(savedBrandOptions(useDomain().domain))

/** The saved brand, with a logo that has just arrived. */
export function useNewestBrand(): BrandRecord | null {
  const { data: brand = null } = useSavedBrand()
  const { items } = useAssistantUploads()
  const logo = items.findLast((item) => isLogoUpload(item) && isUploadReady(item))?.mediaId
  return logo ? { ...(brand ?? brandRecordOf(brandKitOf(null))), logo } : brand
}

/** Changes the brand as it is saved; fails, and saves nothing, when that cannot be read. */
function useChangeBrand() {
  const { domain } = useDomain()
  const cache = useQueryClient()
  const options = savedBrandOptions(domain)
  const { queryKey } = options
  const { mutate } = useMutation({
    mutationKey: queryKey,
    scope: { id: 'saved-brand' },
    mutationFn: (record: BrandRecord) => domain.getAssistantContext().saveBrand(record),
    onSuccess: (saved) => {
      // A save that waits behind this one has already written what is newer.
      if (cache.isMutating({ mutationKey: queryKey }) === 1) cache.setQueryData(queryKey, saved)
    },
    onError: (error) => {
      console.error('Failed to save the brand from the brand panel', error)
      void cache.invalidateQueries({ queryKey })
    },
  })
  return async (changeOf: (kit: BrandKit) => Partial<BrandKit>): Promise<void> => {
    await cache.ensureQueryData(options)
    const kit = brandKitOf(cache.getQueryData(queryKey))
    const record = brandRecordOf({ ...kit, ...changeOf(kit) })
    cache.setQueryData(queryKey, record)
    mutate(record)
  }
}

export function useBrandKit() {
  const { data: saved } = useSavedBrand()
  const change = useChangeBrand()
  const { items, enqueue } = useAssistantUploads()
  const [pending, setPending] = useState<readonly PendingFile[]>([])
  const settled = useRef(new Set<string>())

  const saveFile = useEffectEvent(
    ({ slot, name, thumbnailUrl = null }: PendingFile, mediaId: string) => {
      rememberBrandFile(mediaId, { name, thumbnailUrl })
      change(({ files }) => ({
        files: { ...files, [slot]: { mediaId, name, thumbnailUrl } },
      })).catch((error: unknown) =>
        console.error('Failed to save the brand from the brand panel', error),
      )
    },
  )

  useEffect(() => {
    for (const file of pending) {
      const item = items.find(({ id }) => id === file.itemId)
      if (!item || settled.current.has(item.id)) continue
      const isComplete = isUploadReady(item) && file.thumbnailUrl !== undefined
      if (isComplete) saveFile(file, item.mediaId!)
      if (isComplete || isUploadFailed(item)) settled.current.add(item.id)
    }
  }, [items, pending])

  /** The file joins the saved brand once it is uploaded. */
  const attach = (slot: BrandFileSlot, file: File): void => {
    const [item] = enqueue([file])
    if (!item) return
    if (slot === 'logo') logoItemIds.add(item.id)
    setPending((all) => [
      ...all.filter((other) => other.slot !== slot),
      { slot, itemId: item.id, name: file.name },
    ])
    void brandThumbnailOf(file).then((thumbnailUrl) =>
      setPending((all) =>
        all.map((other) => (other.itemId === item.id ? { ...other, thumbnailUrl } : other)),
      ),
    )
  }

  return { kit: saved ? brandKitOf(saved) : null, change, attach }
}

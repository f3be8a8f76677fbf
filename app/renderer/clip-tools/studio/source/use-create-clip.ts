import { useMutation, useQueryClient } from '@tanstack/react-query'

import { useDomain } from '../../../foundation/api/index.ts'
import { collectionProjectsQueryKey, collectionQueryKey } from '../../../shell/library/index.ts'

export function useCreateClip(collectionId: string) {
  const client = useQueryClient()
  const { domain } = useDomain()
  return useMutation({
    mutationFn: (clip: { mediaId: string; startMs: number; endMs: number; title?: string }) =>
      domain.getCollectionContext().createClip(collectionId, clip),
    onSettled() {
      void client.invalidateQueries({ queryKey: collectionProjectsQueryKey(collectionId) })
      void client.invalidateQueries({ queryKey: collectionQueryKey(collectionId) })
    },
  })
}

export { MediaChipRow, MediaChipView, UploadItemChip } from './chips/media-chips.tsx'
export { resourceChipState } from './media/media-chip-state.ts'
export { displayKindOfFile, fileTitleOf } from './media/media-names.ts'
export { useImportStatus, useRetryImport } from './media/use-import-status.ts'
export { useResourceView } from './media/use-resource-view.ts'
export {
  AddResourceTile,
  RESOURCE_DROP,
  ResourceChipFrame,
  ResourceChipRow,
} from './resource-chips.tsx'
export { ResourcePreviewThumbnail } from './thumbnails/resource-preview.tsx'
export { ResourceThumbnail } from './thumbnails/resource-thumbnail.tsx'
export { useAddResourceFiles, useConversationResourceList } from './use-resource-list.ts'
export { useTimeLeftText } from './chips/media-chip-status.tsx'

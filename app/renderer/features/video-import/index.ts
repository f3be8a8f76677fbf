export { useChannelVideos } from './channel-picker/use-channel-videos.ts'
export {
  ImportRefusalSheet,
  ImportSheetDialog,
  ImportVideoDialog,
  SocialMediaVideosDialog,
} from './deferred-dialogs.tsx'
export { AttachMenu, type AttachMenuProps } from './menus/attach-menu.tsx'
export { ComposerImportMenu, importSourcesOf } from './menus/import-choice.tsx'
export { PlusButton } from './menus/plus-button.tsx'
export { PlusMenu, type PlusMenuItemId } from './menus/plus-menu.tsx'

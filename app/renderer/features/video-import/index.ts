export { AttachMenu, type AttachMenuProps } from './menus/attach-menu.tsx'
export { ComposerImportMenu, importSourcesOf } from './menus/import-choice.tsx'
export { PlusButton } from './menus/plus-button.tsx'
export { PlusMenu } from './menus/plus-menu.tsx'

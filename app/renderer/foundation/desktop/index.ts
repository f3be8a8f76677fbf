export {
  DesktopBridgeMissingError,
  hasDesktopBridge,
  openWebPage,
  requireDesktopBridge,
} from './bridge.ts'

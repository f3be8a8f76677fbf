export { MobileChatLauncher } from './mobile-chat-launcher.tsx'
export { MobileStudioLayout } from './mobile-studio-layout.tsx'

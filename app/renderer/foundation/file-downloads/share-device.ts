type Device = Pick<Navigator, 'userAgent' | 'maxTouchPoints'> & Partial<Pick<Navigator, 'share'>>

/** Tablets name themselves a Macintosh; their touch screen tells them apart. */
export function isAppleTouchShareDevice(device: Device = navigator): boolean {
  const isTouchMacintosh = /Macintosh/.test(device.userAgent) && device.maxTouchPoints > 1
  return Boolean(device.share) && (/iPhone|iPad|iPod/.test(device.userAgent) || isTouchMacintosh)
}

export function isAndroid(device: Device = navigator): boolean {
  return /android/i.test(device.userAgent)
}

/** A gain whose future values can be computed, which the platform's parameter does not offer. */
export type GainSchedule = {
  value: number
  set(value: number, time: number): void
  ramp(value: number, time: number): void
  cancel(time: number): void
  /** Keeps the value of that moment from then on. */
  cancelAndHold(time: number): void
}

type ScheduledValue = { time: number; value: number; isRamp: boolean }

export const createGainSchedule = (
  param: Pick<
    AudioParam,
    'value' | 'setValueAtTime' | 'linearRampToValueAtTime' | 'cancelScheduledValues'
  >,
  clock: () => number,
): GainSchedule => {
  let base = param.value
  let events: ScheduledValue[] = []

  const add = (event: ScheduledValue): void => {
    const place = events.findLastIndex(({ time }) => time <= event.time) + 1
    events.splice(place, 0, event)
  }

  const valueAt = (time: number): number => {
    const place = events.findLastIndex((event) => event.time <= time)
    const last = events[place]
    const from = { time: last?.time ?? 0, value: last?.value ?? base }
    const next = events[place + 1]
    if (!next?.isRamp) return from.value
    if (from.time >= next.time) return next.value
    return from.value + ((next.value - from.value) * (time - from.time)) / (next.time - from.time)
  }

  const set = (value: number, time: number): void => {
    param.setValueAtTime(value, time)
    add({ time, value, isRamp: false })
  }

  const cancel = (time: number): void => {
    param.cancelScheduledValues(time)
    events = events.filter((event) => event.time < time).slice(-1)
  }

  const ramp = (value: number, time: number): void => {
    param.linearRampToValueAtTime(value, time)
    add({ time, value, isRamp: true })
  }

  return {
    get value() {
      return valueAt(clock())
    },
    set value(value) {
      param.value = value
      if (events.length > 0) add({ time: clock(), value, isRamp: false })
      else base = value
    },
    set,
    ramp,
    cancel,
    cancelAndHold(time) {
      const held = valueAt(time)
      cancel(time)
      // A plain value there would leave the samples just before it without the ramp they were on.
      ramp(held, time)
    },
  }
}

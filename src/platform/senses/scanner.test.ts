// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest'
import { scanner } from './scanner'

vi.mock('../runtime', async (original) => ({ ...(await original<object>()), onPhone: true }))
const state = vi.hoisted(() => ({ camera: 'denied' }))
vi.mock('@capacitor/camera', () => ({
  Camera: {
    checkPermissions: async () => state,
    requestPermissions: async () => Object.assign(state, { camera: 'granted' }),
  },
}))

test('who has left the question for the camera is asked again', async () => {
  expect(await scanner.allowed()).toBe(true)
})

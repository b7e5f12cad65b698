import type { Component } from 'vue'
import type { ModalOptions } from './modal'

export interface DialogButton<T> {
  text: string
  /** What the dialog returns when this button is tapped. */
  value: T
  look?: 'quiet' | 'is-danger' | 'is-buy' | 'is-sell'
}

export interface DialogField {
  name: string
  label?: string
  placeholder?: string
  value?: string
  type?: 'text' | 'tel' | 'password'
}

export interface Question<T> extends ModalOptions {
  title?: string
  /** Plain text; for anything richer a component. */
  message?: string | Component
  fields?: DialogField[]
  buttons: DialogButton<T>[]
}

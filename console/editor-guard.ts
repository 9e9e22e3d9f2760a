// Guards unsaved changes of a task editor.
export {}

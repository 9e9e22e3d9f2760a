// The output page.
export {}

/**
 * Byte sizes in powers of 1024, so `mebibyte` is 1,048,576.
 */
export const kibibyte = 1024;
export const mebibyte = 1024 * kibibyte;

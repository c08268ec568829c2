// Just enough of the ONNX format, which is Protocol Buffers, to write a model that passes one tensor through.

type Bytes = number[];

const elementTypes = { float: 1, int64: 7 };
const formatVersion = 8;
const operatorSetVersion = 13;

interface PassThroughModel {
  inputs: Record<string, keyof typeof elementTypes>;
  output: string;
  /** The name of a float input, or a constant of the shape [1, 1, n]. */
  from: string | number[];
}

/**
 * The graph holds a single Identity node, which copies `source` to `output`. A string `from` must
 * be one of the names in `inputs`; an array is stored in the graph under the name 'constant'
 * instead, so no input may then bear that name.
 */
export function onnxFile({ inputs, output, from }: PassThroughModel): Buffer {
  const source = typeof from === 'string' ? from : 'constant';
  const graph = [
    nested(1, nested(1, source), nested(2, output), nested(4, 'Identity')),
    nested(2, 'graph'),
    typeof from === 'string' ? [] : nested(5, constant(source, from)),
    ...Object.entries(inputs).map(([name, type]) => nested(11, declaration(name, elementTypes[type]))),
    nested(12, declaration(output, elementTypes.float)),
  ];
  return Buffer.from(
    [integer(1, formatVersion), nested(8, integer(2, operatorSetVersion)), nested(7, ...graph)].flat(),
  );
}

function declaration(name: string, elementType: number): Bytes {
  return [nested(1, name), nested(2, nested(1, integer(1, elementType)))].flat();
}

/**
 * `values.length` becomes the last dimension: four values give the shape [1, 1, 4] and 16 bytes of
 * data.
 */
function constant(name: string, values: number[]): Bytes {
  const shape = [1, 1, values.length].map((size) => integer(1, size));
  const data = [...new Uint8Array(Float32Array.from(values).buffer)];
  return [...shape, integer(2, elementTypes.float), nested(8, name), nested(9, data)].flat();
}

function integer(field: number, value: number): Bytes {
  return [...varint(field << 3), ...varint(value)];
}

/**
 * The length counts encoded bytes, not characters, so strings are turned into UTF-8 first:
 * `nested(1, 'ab')` gives [10, 2, 97, 98].
 */
function nested(field: number, ...parts: (Bytes | string)[]): Bytes {
  const bytes = parts.flatMap((part) => (typeof part === 'string' ? [...Buffer.from(part)] : part));
  return [...varint((field << 3) | 2), ...varint(bytes.length), ...bytes];
}

/**
 * Seven bits to a byte, lowest first, with the high bit set while more follow: 300 gives [0xac,
 * 0x02]. The value must be a whole number from 0 to below 2 ** 32, because the bit operators work
 * on 32 bits.
 */
function varint(value: number): Bytes {
  return value < 0x80 ? [value] : [(value & 0x7f) | 0x80, ...varint(value >>> 7)];
}

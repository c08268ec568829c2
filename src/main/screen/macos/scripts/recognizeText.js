// Prints the lines of text in an image file, with their boxes in pixels from the top-left corner.

ObjC.import('AppKit');
ObjC.import('Vision');

const accurateLevel = 0;

/**
 * The request is performed synchronously, so its results can be read as soon as the handler
 * returns. A false return becomes an exception that carries Vision's own message.
 */
function observationsIn(imageData) {
  const request = $.VNRecognizeTextRequest.alloc.init;
  request.recognitionLevel = accurateLevel;
  request.usesLanguageCorrection = true;
  const handler = $.VNImageRequestHandler.alloc.initWithDataOptions(imageData, $.NSDictionary.dictionary);
  const error = $();
  if (!handler.performRequestsError($.NSArray.arrayWithObject(request), error)) {
    throw new Error(`text recognition failed: ${ObjC.unwrap(error.localizedDescription)}`);
  }
  return ObjC.unwrap(request.results) || [];
}

/**
 * Returns one line, or an empty array when Vision offers no candidate; flatMap in run accepts
 * both.
 */
function lineOf(observation, width, height) {
  const [candidate] = ObjC.unwrap(observation.topCandidates(1));
  if (!candidate) return [];
  // Vision's boxes are shares of the image, counted from its bottom-left corner.
  const { origin, size } = observation.boundingBox;
  // The vertical axis is turned over here: in an image 1000 pixels high, a box with origin.y 0.25
  // and height 0.5 gets y = (1 - 0.25 - 0.5) * 1000 = 250.
  return {
    text: ObjC.unwrap(candidate.string),
    confidence: Number(candidate.confidence),
    x: origin.x * width,
    y: (1 - origin.y - size.height) * height,
    w: size.width * width,
    h: size.height * height,
  };
}

function run([parameters]) {
  const { imagePath } = JSON.parse(parameters);
  const imageData = $.NSData.dataWithContentsOfFile(imagePath);
  if (imageData.isNil()) throw new Error('the image could not be read');

  const bitmap = $.NSBitmapImageRep.imageRepWithData(imageData);
  // A file that cannot be read throws, but data that is no bitmap gives a size of zero and no
  // lines. readScreenMap returns no map for such a size.
  if (bitmap.isNil()) return JSON.stringify({ width: 0, height: 0, lines: [] });
  // Pixels are used, not the bitmap's size in points, which differs from them when the image has a
  // higher resolution.
  const width = Number(bitmap.pixelsWide);
  const height = Number(bitmap.pixelsHigh);
  const lines = observationsIn(imageData).flatMap((observation) => lineOf(observation, width, height));
  return JSON.stringify({ width, height, lines });
}

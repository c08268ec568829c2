# Prints the lines of text in an image file, with their boxes in pixels from the top-left corner.

Add-Type -AssemblyName System.Runtime.WindowsRuntime

function Import-RuntimeType($Name, $Library) {
  return [type]"$Name, $Library, ContentType=WindowsRuntime"
}

$engineType = Import-RuntimeType 'Windows.Media.Ocr.OcrEngine' 'Windows.Foundation'
$resultType = Import-RuntimeType 'Windows.Media.Ocr.OcrResult' 'Windows.Foundation'
$fileType = Import-RuntimeType 'Windows.Storage.StorageFile' 'Windows.Storage'
$accessModeType = Import-RuntimeType 'Windows.Storage.FileAccessMode' 'Windows.Storage'
$streamType = Import-RuntimeType 'Windows.Storage.Streams.IRandomAccessStream' 'Windows.Storage.Streams'
$decoderType = Import-RuntimeType 'Windows.Graphics.Imaging.BitmapDecoder' 'Windows.Graphics'
$bitmapType = Import-RuntimeType 'Windows.Graphics.Imaging.SoftwareBitmap' 'Windows.Graphics'
$languageType = Import-RuntimeType 'Windows.Globalization.Language' 'Windows.Globalization'

# PowerShell cannot await, nor call a generic method but through reflection.
$asTask = [System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object {
  $arguments = $_.GetParameters()
  $_.Name -eq 'AsTask' -and $arguments.Count -eq 1 -and $arguments[0].ParameterType.Name -eq 'IAsyncOperation`1'
} | Select-Object -First 1

function Wait-Operation($Operation, $Type) {
  $task = $asTask.MakeGenericMethod($Type).Invoke($null, @($Operation))
  $null = $task.Wait(-1)
  return $task.Result
}

function Read-Bitmap($Path) {
  $file = Wait-Operation ($fileType::GetFileFromPathAsync($Path)) $fileType
  $stream = Wait-Operation ($file.OpenAsync($accessModeType::Read)) $streamType
  $decoder = Wait-Operation ($decoderType::CreateAsync($stream)) $decoderType
  return Wait-Operation ($decoder.GetSoftwareBitmapAsync()) $bitmapType
}

function New-Engine {
  $engine = $engineType::TryCreateFromUserProfileLanguages()
  if ($null -ne $engine) { return $engine }
  return $engineType::TryCreateFromLanguage($languageType::new('en-US'))
}

function Read-Lines($Result) {
  foreach ($line in $Result.Lines) {
    $left = [double]::MaxValue
    $top = [double]::MaxValue
    $right = [double]::MinValue
    $bottom = [double]::MinValue
    foreach ($word in $line.Words) {
      $box = $word.BoundingRect
      $left = [Math]::Min($left, [double]$box.X)
      $top = [Math]::Min($top, [double]$box.Y)
      $right = [Math]::Max($right, [double]($box.X + $box.Width))
      $bottom = [Math]::Max($bottom, [double]($box.Y + $box.Height))
    }
    if ($right -le $left -or $bottom -le $top) { continue }
    [ordered]@{ text = $line.Text; confidence = 1; x = $left; y = $top; w = $right - $left; h = $bottom - $top }
  }
}

function Read-Text {
  $bitmap = Read-Bitmap $Parameters.imagePath
  $engine = New-Engine
  if ($null -eq $engine) { return [ordered]@{ width = 0; height = 0; lines = @() } }
  $result = Wait-Operation ($engine.RecognizeAsync($bitmap)) $resultType
  return [ordered]@{ width = $bitmap.PixelWidth; height = $bitmap.PixelHeight; lines = @(Read-Lines $result) }
}

Write-Json (Read-Text)

(New-Object System.Media.SoundPlayer $Parameters.path).PlaySync()

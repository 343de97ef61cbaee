& {
    param($path)
    $errors = $null
    $null = [System.Management.Automation.Language.Parser]::ParseFile(
        (Resolve-Path $path).Path, [ref]$null, [ref]$errors)
    foreach ($problem in $errors) {
        "${path}:$($problem.Extent.StartLineNumber): $($problem.Message)"
    }
    exit [int]($errors.Count -gt 0)
}

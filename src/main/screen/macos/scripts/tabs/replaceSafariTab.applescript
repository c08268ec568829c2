on run {earlierAddress, newAddress}
	set found to findTab(earlierAddress)
	if found is {} then return "none"
	set {windowNumber, tabNumber} to found
	tell application BROWSER
		set current tab of window windowNumber to tab tabNumber of window windowNumber
		set URL of tab tabNumber of window windowNumber to newAddress
		set index of window windowNumber to 1
		activate
	end tell
	return "replaced"
end run

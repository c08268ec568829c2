on run {earlierAddress}
	set found to findTab(earlierAddress)
	if found is {} then return "none"
	set {windowNumber, tabNumber} to found
	tell application BROWSER
		close tab tabNumber of window windowNumber
	end tell
	return "closed"
end run

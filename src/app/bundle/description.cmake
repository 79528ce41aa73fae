# Run while the bundle is built: writes Info.plist, and what the system tells in each language when it asks the user for a
# right in the program's name. It takes the program to speak each language that has such a folder.
foreach(language ja ru zh_CN en)  # English last: Info.plist has it too, for whoever speaks none of them
  file(READ ${CMAKE_CURRENT_LIST_DIR}/../../l10n/${language}.json texts)
  string(JSON LOCAL_NETWORK_USAGE GET "${texts}" localNetworkUsage)
  configure_file(${CMAKE_CURRENT_LIST_DIR}/InfoPlist.strings.in
    ${CONTENTS}/Resources/${language}.lproj/InfoPlist.strings @ONLY)
endforeach()
if(OLDEST_SYSTEM)
  string(PREPEND OLDEST_SYSTEM "<key>LSMinimumSystemVersion</key>\n  <string>")
  string(APPEND OLDEST_SYSTEM "</string>")
endif()
configure_file(${CMAKE_CURRENT_LIST_DIR}/Info.plist.in ${CONTENTS}/Info.plist @ONLY)

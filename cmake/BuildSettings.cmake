# What a build of our own is made with. A publisher overrides these on the command line (-DNAME=value).

set(QUIB_VERSION "1.0.0" CACHE STRING "Version of the application, two to four numbers")
# Guards the profile and saved runs against casual edits, not against attackers. A publisher sets one of their own, and
# keeps it: files can only be read by builds with the same one.
set(QUIB_PASS_PHRASE "B665HY0OH2SyvHTnHGCrqOZSHLdsZ5FiI8fB8nYN2LHOhmxGs86cPuiHLPtwOGJuwwu"
  CACHE STRING "67 characters from which the key of encrypted files follows")
configure_file(cmake/BuildSettings.h.in BuildSettings.h)
set_source_files_properties(src/engine/device/Application.cpp src/save/Cipher.cpp src/save/PersistentDataManager.cpp
  PROPERTIES INCLUDE_DIRECTORIES ${PROJECT_BINARY_DIR})

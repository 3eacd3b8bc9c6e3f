-- Lists the files of a folder with the engine's file-system object.
--
-- usage: ./run examples/show_folder.lua [FOLDER]     without a folder: the current one
local path = arg[1] or "."
local files = create("Scripting.FileSystemObject"):GetFolder(path).Files

print(("%d files in %s"):format(#files, path))
for _, file in pairs(files) do print("  " .. file.Name) end

-- Reads, changes and saves a settings file such as teamcentercoreiface.cfg. Comments and all other entries stay.
--
-- usage: ./run examples/settings_file.lua [FILE]     without a file: a temporary one
local path = arg[1]
if not path then
    path = os.tmpname()
    if path:sub(1, 1) == "\\" then path = os.getenv "TEMP" .. path end -- Windows names it without a folder
    local sample <close> = assert(io.open(path, "w"))
    sample:write "[DLLSETTINGS]\n; 1 compresses the traffic with the server\nuseCompression=0\n"
end

-- False for a file that is not there yet; an error for one that cannot be read.
local settings = create "tvxtools.config"
settings:LoadConfig(path)

-- All values are texts. The third argument is what a missing entry reads as.
print("useCompression: " .. settings:GetEntry("DLLSETTINGS", "useCompression", "0"))
print("string_encoding: " .. settings:GetEntry("DLLSETTINGS", "string_encoding", "(as the server says)"))

settings:AddEntry("DLLSETTINGS", "useCompression", "1")
settings:SaveConfig()

print "Saved:"
for line in io.lines(path) do print("  " .. line) end
if not arg[1] then os.remove(path) end

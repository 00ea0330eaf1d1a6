using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Toolkit.Script;

// Scripts that are run as they are instead of being required: the tables of the game's data, and files of developers.
public partial class ScriptLuaModule
{
    private const string _luaTablePath = "Assets/Res/LuaTable";
    private const string _luaTableBundleName = "luatable.bundle";

    // Folders of developers; nothing in the game sets them.
    internal string _exeTabPath = "";
    internal string _exeLuaScriptPath = "";
    internal string _NoviceIslandConfigPath = "";

    /// <summary>
    /// Runs all tables. The first that fails ends it, and its failure reaches the caller. Tables that must be downloaded first run when
    /// they are there.
    /// </summary>
    public void DoAllTableFiles()
    {
        if (_assetHelper?.IsAssetBundleModule() != true)
        {
            RunFiles(_luaTablePath, true);
            return;
        }
        var tables = new List<TextAsset>();
        var isLate = false;
        _loader?.LoadAssetbundle(_luaTableBundleName, bundle => bundle?.LoadAllAsset(ResourceLoadMethod.Sync, assets =>
        {
            foreach (var asset in assets ?? [])
            {
                if (asset is TextAsset table)
                    tables.Add(table);
            }
            if (isLate)
                RunTables();
        }), ResourceLoadMethod.Sync);
        isLate = true;
        RunTables();

        void RunTables()
        {
            foreach (var table in tables)
                _env?.Run(table.Bytes, "chunk");
            tables.Clear();
        }
    }

    public void UndoAllTableFiles()
    {
        if (_assetHelper?.IsAssetBundleModule() == true)
            _loader?.UnLoadAssetbundle(_luaTableBundleName);
    }

    public void ExeDoAllLuaTable() => RunFiles(_exeTabPath, false);

    public void ExeDoAllLuaScript() => RunFiles(_exeLuaScriptPath, false);

    public byte[]? ExeLoadLuaScriptFileFromLocal(ref string fileName) => ReadFile(_exeLuaScriptPath, fileName);

    public byte[]? ExeLoadLuaTableFileFromLocal(ref string fileName) => ReadFile(_exeTabPath, fileName);

    public byte[]? ExeLoadNoviceIslandConfig(ref string fileName) => ReadFile(_NoviceIslandConfigPath, fileName);

    private void RunFiles(string folder, bool tellsFailure)
    {
        foreach (var path in Directory.GetFiles(folder, "*.txt", SearchOption.AllDirectories))
        {
            try
            {
                _env?.Run(File.ReadAllBytes(path), "chunk");
            }
            catch when (tellsFailure)
            {
                EngineLog.Error(Path.GetFullPath(path));
                throw;
            }
        }
    }

    private static byte[]? ReadFile(string folder, string name)
    {
        var path = $"{folder}/{name}.txt";
        return File.Exists(path) ? File.ReadAllBytes(path) : null;
    }
}

using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Formats;
using Brimhold.Toolkit.Resources;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// One file of a data chunk, as a whole: for those who write maps. The map itself reads the same files in a more compact way,
/// see <see cref="HexGridChunkData"/>.
/// </summary>
public abstract class ChunkDocument : IClear, IBinaryStream
{
    public int m_idxX;
    public int m_idxZ;

    /// <summary>Something was changed since the document was made.</summary>
    public bool bModify;

    /// <summary>Knows which map the file belongs to. Only needed for reading and writing it in its usual place.</summary>
    public HexMapData? m_mapData;

    public string m_AssetPath = "";
    public EngineObject? m_Asset;

    private protected abstract string FileName(string idMap);

    public abstract IOResult Import(BinaryReader reader);

    public abstract IOResult Export(BinaryWriter writer);

    /// <summary>Reads the chunk's file of the open map. Without a file the content stays as it is.</summary>
    public IOResult Import()
    {
        try
        {
            UnLoad();
            m_AssetPath = FileName(m_mapData?.MapID ?? "");
            var result = IOResult.OK;
            ResLoadManager.Instance.LoadMapAssetAtPath(m_AssetPath, asset =>
            {
                m_Asset = asset;
                if (asset is not TextAsset file)
                    return;
                using var reader = new BinaryReader(new MemoryStream(file.Bytes, writable: false));
                result = Import(reader);
            }, ResourceLoadMethod.Sync, typeof(TextAsset));
            return result;
        }
        catch (Exception e)
        {
            Log.Error("{0} can't be read: {1}", m_AssetPath, e);
            return IOResult.Failure;
        }
    }

    /// <summary>Writes the file in its usual place.</summary>
    [HiddenFromScripts] // they can change where that is
    public IOResult Export()
    {
        var path = FileName(m_mapData?.MapID ?? "");
        try
        {
            var result = IOResult.OK;
            WholeFile.Write(path, file =>
            {
                using var writer = new BinaryWriter(file);
                result = Export(writer);
            });
            return result;
        }
        catch (Exception e)
        {
            Log.Error("{0} can't be written: {1}", path, e);
            return IOResult.Failure;
        }
    }

    public void UnLoad()
    {
        if (m_Asset is not null)
            ResLoadManager.Instance.UnLoadConfigAsset(m_AssetPath, m_Asset);
        m_Asset = null;
        m_AssetPath = "";
    }

    public abstract void Clear();

    private protected void Begin(int idxX, int idxZ, HexMapData? mapData)
    {
        (m_idxX, m_idxZ, m_mapData, bModify) = (idxX, idxZ, mapData, false);
        UnLoad();
    }

    /// <summary>A file that ends too early keeps what it has given until then.</summary>
    private protected IOResult ReadToEnd(BinaryReader reader, Action<BinaryReader> read)
    {
        try
        {
            read(reader);
            return IOResult.OK;
        }
        catch (EndOfStreamException)
        {
            Log.Error("{0} ({1}, {2}) ends too early", GetType().Name, m_idxX, m_idxZ);
            return IOResult.Failure;
        }
    }

    private protected static void Recycle(ChunkDocument? document)
    {
        if (document != null)
            ClassPoolMgr.Recycle(document);
    }
}

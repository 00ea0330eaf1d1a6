using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Session;

/// <summary>
/// Keeps one secret text in one of five files, which the user's id chooses; the others hold as much noise. Set the seed before each
/// reading and writing. Without a seed nothing is written.
/// </summary>
/// <param name="id">Ends the files' names, so that each owner has its own.</param>
public sealed class SensitiveInformationObfuscator(string id)
{
    private const string TAG = "SensitiveInformationObfuscator", FILENAME_PREFIX = "VITAL";
    private const string CHAR_DICTIONARY = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789/=";
    private const int AMOUNT = 10, Files = AMOUNT / 2;

    private readonly string key = new SecretKeyHelper().Mix(ClientSettings.Get("SDK_STORE_SEED"));
    private string indexSeed = "";
    private int index;

    /// <summary>Whether there ever was a seed.</summary>
    private bool hasFiles;

    public void SetIndexSeed(string seed)
    {
        if (seed == indexSeed)
            return;
        hasFiles = true;
        (indexSeed, index) = (seed, GenerateIndex(seed));
    }

    public void WriteData(string data)
    {
        if (!hasFiles)
            return;
        try
        {
            var secret = AESHelper.AESEncrypt(data, key);
            // Before the noise, which may fall on the former text: should the program end in between, one of both is left.
            Write(index, secret);
            foreach (var other in Enumerable.Range(0, Files).Where(i => i != index))
                Write(other, new string(Random.Shared.GetItems<char>(CHAR_DICTIONARY, secret.Length)));
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "WriteData", e);
        }
    }

    /// <returns>empty text when there is none, or one of the files is missing or damaged</returns>
    public string ReadData()
    {
        try
        {
            int[] needed = hasFiles ? [.. Enumerable.Range(0, Files)] : [index];
            if (!needed.All(i => File.Exists(ORNSDKContext.DataPathAppend(Name(i)))))
                return "";
            return Read(index);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "ReadData", e);
            return "";
        }
    }

    /// <returns>what can be read without knowing the seed; noise may be among it</returns>
    public IEnumerable<string> ReadAll()
    {
        for (var i = 0; i < Files; i++)
        {
            var text = "";
            try
            {
                if (File.Exists(ORNSDKContext.DataPathAppend(Name(i))))
                    text = Read(i);
            }
            catch (Exception)
            {
                // Noise, as a rule.
            }
            if (text.StartsWith('{'))
                yield return text;
        }
    }

    internal static int GenerateIndex(string seed)
    {
        uint one = 5381, two = 5381;
        for (var i = 0; i < seed.Length && seed[i] != 0; i += 2)
        {
            one = (one * 33) ^ seed[i];
            if (i + 1 == seed.Length || seed[i + 1] == 0)
                break;
            two = (two * 33) ^ seed[i + 1];
        }
        var hash = (int)(one + two * 1566083941);
        var rest = (int)((uint)Math.Abs((long)hash) % AMOUNT);
        return rest < Files ? rest : AMOUNT - 1 - rest;
    }

    private string Read(int i) => AESHelper.AESDecrypt(ComponentManager.PersistenceCmpt().CreateFilePersistence("", Name(i)).Read(), key);

    private string Name(int i) => FILENAME_PREFIX + i + id;

    private void Write(int i, string text) => ComponentManager.PersistenceCmpt().CreateFilePersistence("", Name(i)).Write(text);
}

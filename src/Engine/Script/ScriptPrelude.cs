using KeraLua;

namespace Brimhold.Engine;

/// <summary>
/// What every interpreter starts with: the world of C# as the table <c>cs</c>, and libraries that can't reach beyond the data folder.
/// </summary>
/// <remarks>
/// <code>
/// local Vector3 = cs.Vector3                  -- a type by its name, or cs["Full.Name"] where two share one
/// local v = Vector3(1, 2, 3) * 2              -- structures are tables with their fields; assigning them to a member copies them
/// local text = object:GetComponent(cs.Text)   -- generic operations take their types first
/// local ok, value = map:TryGetValue(key)      -- out values and tuples are further results
/// button.OnClick:Add(handler)                 -- a function fits any delegate; C# events have add_Name and remove_Name
/// for index, item in pairs(list) do end       -- lists count from 0, #list is their length, list[0] an item
/// if cs.alive(object) then end                -- false for nil and for destroyed objects
/// </code>
/// </remarks>
internal static class ScriptPrelude
{
    /// <returns>The reference of the function that adds the call trace to errors.</returns>
    public static int Install(LuaHost host, Lua lua)
    {
        var state = lua.Handle;
        if (lua.LoadString(Code, "=binder") != LuaStatus.OK)
            throw new LuaException(lua.ToString(-1));
        foreach (var (name, function) in host.Primitives)
            host.PushFunction(state, name, function);
        if (LuaApi.Call(state, host.Primitives.Length, 8, 0) != 0)
            throw new LuaException(lua.ToString(-1));
        host.failureClass = LuaApi.Ref(state, LuaApi.Registry);
        host.moduleFactory = LuaApi.Ref(state, LuaApi.Registry);
        host.entriesReference = LuaApi.Ref(state, LuaApi.Registry);
        host.setReference = LuaApi.Ref(state, LuaApi.Registry);
        host.getReference = LuaApi.Ref(state, LuaApi.Registry);
        host.typeFactory = LuaApi.Ref(state, LuaApi.Registry);
        host.classFactory = LuaApi.Ref(state, LuaApi.Registry);
        return LuaApi.Ref(state, LuaApi.Registry);
    }

    private const string Code =
        """
        local bind, findType, alive, iterate, step, resolvePath, findModule, log, enter, leave, near = ...
        local METHOD, PROPERTY, CONSTANT = 1, 2, 3
        local _G, type, error, next, rawget, rawset, setmetatable, tostring, tonumber, pairs =
            _G, type, error, next, rawget, rawset, setmetatable, tostring, tonumber, pairs
        local concat, pack, move, rep, format, gsub, find = table.concat, table.pack, table.move, string.rep, string.format, string.gsub, string.find
        local compile, traceback, getinfo, coroutine, io, os = load, debug.traceback, debug.getinfo, coroutine, io, os
        -- Nothing below may go through global names or the text methods, which scripts can replace.
        local _ENV = nil

        -- Names the place in the script that called in here. The level is that of the first caller that may be it.
        local function fail(message, level)
            local info = getinfo(level, "S")
            while info and info.source == "=binder" do
                level = level + 1
                info = getinfo(level, "S")
            end
            error(message, level)
        end

        -- A C# function that fails returns normally and leaves a value with this class behind.
        local failure = { __close = function(failed) fail(failed[1], 4) end }

        local operators = {
            __add = "op_Addition", __sub = "op_Subtraction", __mul = "op_Multiply", __div = "op_Division", __mod = "op_Modulus",
            __unm = "op_UnaryNegation", __lt = "op_LessThan", __le = "op_LessThanOrEqual",
        }

        -- Makes of a function that gives a vector's parts one that gives the vector: Lua itself makes a table soonest.
        local assemblers = {}

        -- Vectors calculate without leaving Lua.
        local function addVectorMath(class, fields)
            local function write(pattern)
                local parts = {}
                for i = 1, #fields do parts[i] = fields[i] .. " = " .. gsub(pattern, "%$", fields[i]) end
                return "setmetatable({" .. concat(parts, ", ") .. "}, class)"
            end
            local code = gsub([[
                local class, setmetatable, type, mul, div = ...
                function class.__add(a, b) return ADD end
                function class.__sub(a, b) return SUB end
                function class.__unm(a) return NEG end
                function class.__mul(a, b)
                    if type(b) == "number" then return SCALE end
                    if type(a) == "number" then return REVERSE end
                    return mul(a, b)
                end
                function class.__div(a, b)
                    if type(b) == "number" then return SHRINK end
                    return div(a, b)
                end
                return function(_, FIELDS) return NEW end,
                    function(call)
                        return function(a, b, c, d, e)
                            local FIELDS = call(a, b, c, d, e)
                            return RESULT
                        end
                    end]], "%u%u%u+", {
                ADD = write("a.$ + b.$"), SUB = write("a.$ - b.$"), NEG = write("-a.$"), SCALE = write("a.$ * b"), REVERSE = write("a * b.$"),
                SHRINK = write("a.$ / b"), RESULT = write("$"), FIELDS = concat(fields, ", "),
                -- As in C#, a colour of three numbers is opaque, and one of none is clear.
                NEW = gsub(write("($ or 0) + 0.0"), "%(a or 0%)", "(a or r and 1 or 0)"),
            })
            class.__new, assemblers[class] = compile(code, "=binder")(class, setmetatable, type, class.__mul, class.__div)
        end

        -- The behaviour of all instances of a type: members are looked up once and then kept here.
        local function newClass(id, name, traits)
            local methods, getters, setters, missing = {}, {}, {}, {}
            local class = { __name = name, __metatable = name, __gc = traits.finalize }
            local getItem, setItem, named = nil, nil, traits.named
            if traits.items then
                local _, get, set = bind(id, "[]", false)
                getItem, setItem = get, set
            end

            local function resolve(key)
                if missing[key] or type(key) ~= "string" then return end
                local kind, a, b, vector = bind(id, key, false)
                if vector then a = assemblers[vector](a) end
                if kind == METHOD then
                    methods[key] = a
                elseif kind == PROPERTY then
                    getters[key], setters[key] = a, b
                else
                    missing[key] = true
                end
            end

            function class.__index(object, key)
                local found = methods[key]
                if found then return found end
                local get = getters[key]
                if get then return get(object) end
                resolve(key)
                if methods[key] then return methods[key] end
                if getters[key] then return getters[key](object) end
                -- Where items are found by numbers, any other text is a member that there isn't.
                if getItem and (named or type(key) ~= "string" or tonumber(key)) then return getItem(object, key) end
                fail(name .. " has no readable member '" .. tostring(key) .. "'" .. near(id, tostring(key), false), 2)
            end

            function class.__newindex(object, key, value)
                local set = setters[key]
                if not set then
                    resolve(key)
                    set = setters[key]
                end
                if set then
                    set(object, value)
                elseif setItem and (named or type(key) ~= "string" or tonumber(key)) then
                    setItem(object, key, value)
                else
                    fail(name .. " has no writable member '" .. tostring(key) .. "'" .. near(id, tostring(key), false), 2)
                end
            end

            function class.__tostring(object) return class.__index(object, "ToString")(object) end
            if traits.equality then
                function class.__eq(a, b) return class.__index(a, "Equals")(a, b) end
            end
            class.__len = traits.count
            if traits.callable then
                function class.__call(object, ...) return class.__index(object, "Invoke")(object, ...) end
            end
            if traits.iterable then
                function class.__pairs(object) return step, iterate(object) end
            end
            for event, operator in next, operators do
                if traits[operator] then
                    local _, call = bind(id, operator, true)
                    class[event] = call
                end
            end
            if traits.vector then addVectorMath(class, traits.vector) end
            return class
        end

        -- The type itself: static members, and calling it makes an instance.
        local function newType(id, name, class)
            local getters, setters = {}, {}
            local meta = { __name = name, __metatable = name }
            local object = {}

            local function resolve(key)
                local kind, a, b, vector = bind(id, key, true)
                if vector then a = assemblers[vector](a) end
                if kind == METHOD or kind == CONSTANT then
                    rawset(object, key, a)
                elseif kind == PROPERTY then
                    getters[key], setters[key] = a, b
                else
                    fail(name .. " has no static member '" .. tostring(key) .. "'" .. near(id, tostring(key), true), 2)
                end
            end

            function meta.__index(_, key)
                local get = getters[key]
                if get then return get() end
                resolve(key)
                if getters[key] then return getters[key]() end
                return rawget(object, key)
            end

            function meta.__newindex(_, key, value)
                if not setters[key] then resolve(key) end
                if not setters[key] then fail(name .. "." .. tostring(key) .. " can't be set", 2) end
                setters[key](value)
            end

            function meta.__tostring() return name end

            meta.__call = class and class.__new or function(_, ...)
                local kind, new = bind(id, "new", true)
                if kind ~= METHOD then fail(name .. " can't be made by scripts", 2) end
                meta.__call = function(_, ...) return new(...) end
                return new(...)
            end
            return setmetatable(object, meta)
        end

        _G.cs = setmetatable({ alive = alive }, {
            __index = function(types, name)
                local found = findType(name)
                rawset(types, name, found)
                return found
            end,
        })

        function _G.print(...)
            local texts = pack(...)
            for i = 1, texts.n do texts[i] = tostring(texts[i]) end
            log(concat(texts, "\t"))
        end

        -- Nothing here may start programs, load native code or leave the data folder.
        local open, lines, remove, rename = io.open, io.lines, os.remove, os.rename
        function io.open(name, mode) return open(resolvePath(name), mode) end
        function io.lines(name, ...) return lines(resolvePath(name), ...) end
        function os.remove(name) return remove(resolvePath(name)) end
        function os.rename(from, to) return rename(resolvePath(from), resolvePath(to)) end

        local function keep(library, names)
            for name in next, library do
                if not names[name] then library[name] = nil end
            end
        end
        keep(io, { open = 1, lines = 1, close = 1, type = 1, write = 1, stdout = 1, stderr = 1 })
        keep(os, { clock = 1, date = 1, difftime = 1, time = 1, remove = 1, rename = 1 })
        keep(_G.debug, { traceback = 1, getinfo = 1 })
        _G.dofile, _G.loadfile, _G.string.dump, _G.package.loadlib, _G.package.searchpath = nil, nil, nil, nil, nil
        -- Compiled scripts could do anything to the process.
        function _G.load(chunk, name, _, ...) return compile(chunk, name, "t", ...) end

        -- Tells about functions, but never gives the function itself: that may be one of those replaced here.
        function _G.debug.getinfo(thread, of, what)
            if type(thread) ~= "thread" then thread, of, what = nil, thread, of end
            what = what == nil and "nSltur" or gsub(tostring(what), "f", "")
            if thread then return getinfo(thread, of, what) end
            return getinfo(tonumber(of) and of + 1 or of, what)
        end

        -- These count in C, where nothing can stop them.
        function _G.string.rep(text, count, between)
            if type(text) == "string" and type(count) == "number" and count > 1000 then
                local length = #text + (type(between) == "string" and #between or 0)
                if length == 0 then return "" end
                if length * count > 0x20000000 then fail("the text would be too long", 2) end
            end
            return rep(text, count, between)
        end
        function _G.table.move(from, first, last, ...)
            if type(first) == "number" and type(last) == "number" and last - first > 0x10000000 then fail("too many elements to move", 2) end
            return move(from, first, last, ...)
        end

        -- The host has to know which thread runs to be able to stop it.
        local create, resume, close, status = coroutine.create, coroutine.resume, coroutine.close, coroutine.status
        local function back(thread, ...)
            leave(thread)
            return ...
        end
        local function go(thread, ...)
            enter(thread)
            return back(thread, resume(thread, ...))
        end
        local function finish(thread)
            enter(thread)
            return back(thread, close(thread))
        end
        local function results(thread, succeeded, ...)
            if succeeded then return ... end
            if status(thread) == "dead" then finish(thread) end
            local message = ...
            if type(message) == "string" then fail(message, 2) end
            error(message, 0)
        end
        coroutine.resume, coroutine.close = go, finish
        function coroutine.wrap(run)
            local thread = create(run)
            return function(...) return results(thread, go(thread, ...)) end
        end

        _G.package.path, _G.package.cpath = "", ""
        _G.package.searchers = { _G.package.searchers[1], function(name) return findModule(name), name end }

        return function(message)
            if type(message) ~= "string" then message = tostring(message) end
            -- A vector's sum that fails does so in here, but the fault is in the script.
            local what, isOurs = gsub(message, "^binder:%d+: ", "")
            if isOurs > 0 then
                local level, info = 2, getinfo(2, "Sl")
                while info and (info.source == "=binder" or info.what == "C") do
                    level = level + 1
                    info = getinfo(level, "Sl")
                end
                message = info and info.short_src .. ":" .. info.currentline .. ": " .. what or what
            end
            if not find(message, "stack overflow", 1, true) then return traceback(message, 2) end
            -- The usual trace looks for its other end, which is a million levels away.
            local trace = message .. "\nstack traceback:"
            for level = 2, 11 do
                local info = getinfo(level, "Sln")
                if not info then break end
                local name = info.name and info.namewhat .. " '" .. info.name .. "'" or "function <" .. info.short_src .. ":" .. info.linedefined .. ">"
                local place = info.currentline > 0 and info.short_src .. ":" .. info.currentline or info.short_src
                trace = trace .. "\n\t" .. place .. ": in " .. name
            end
            return trace
        end, newClass, newType,
            function(container, key) return container[key] end,
            function(container, key, value) container[key] = value end,
            function(container)
                local keys, values = {}, {}
                for key, value in pairs(container) do
                    keys[#keys + 1] = key
                    values[#keys] = value
                end
                return keys, values
            end,
            function(name, code, functions)
                _G.package.preload[name] = function() return compile(code, "=binder")(functions) end
            end,
            failure
        """;
}

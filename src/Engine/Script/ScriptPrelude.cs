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
        LuaApi.PushPointer(state, LuaHost.Failed);
        foreach (var (name, function) in host.Primitives)
            host.PushFunction(state, name, function);
        if (LuaApi.Call(state, host.Primitives.Length + 1, 7, 0) != 0)
            throw new LuaException(lua.ToString(-1));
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
        -- Functions of C# never raise an error themselves: on failure they return FAIL and a message.
        local FAIL, bind, findType, alive, iterate, step, resolvePath, findModule, log = ...
        local METHOD, PROPERTY, CONSTANT = 1, 2, 3
        local type, error, rawset, setmetatable, tostring, concat, unpack = type, error, rawset, setmetatable, tostring, table.concat, table.unpack
        local compile, traceback = load, debug.traceback

        local function checked(result, ...)
            if result == FAIL then error((...), 2) end
            return result, ...
        end

        -- A wrapper with a fixed number of arguments and results is twice as fast as one that passes on whatever comes.
        local makers = {}
        local function wrap(call, arguments, results)
            if arguments < 0 or arguments > 15 or results > 15 then
                return function(...) return checked(call(...)) end
            end
            local key = arguments * 16 + results
            local make = makers[key]
            if not make then
                local a, r = {}, {}
                for i = 1, arguments do a[i] = "a" .. i end
                for i = 1, results do r[i] = "r" .. i end
                local received = results < 2 and "r1, r2" or concat(r, ", ")
                make = compile(("local FAIL, error = ... return function(call) return function(%s) local %s = call(%s) if r1 == FAIL then error(r2, 2) end return %s end end")
                    :format(concat(a, ", "), received, concat(a, ", "), concat(r, ", ")), "=binder")(FAIL, error)
                makers[key] = make
            end
            return make(call)
        end

        local function method(id, name, static)
            local kind, call, arguments, results = bind(id, name, static)
            if kind == FAIL then error(call, 4) end
            return kind == METHOD and wrap(call, arguments, results) or nil
        end

        local operators = {
            __add = "op_Addition", __sub = "op_Subtraction", __mul = "op_Multiply", __div = "op_Division", __mod = "op_Modulus",
            __unm = "op_UnaryNegation", __lt = "op_LessThan", __le = "op_LessThanOrEqual",
        }

        -- Vectors calculate without leaving Lua.
        local function addVectorMath(class, fields)
            local function write(pattern)
                local parts = {}
                for i, field in ipairs(fields) do parts[i] = field .. " = " .. pattern:gsub("%$", field) end
                return "setmetatable({" .. concat(parts, ", ") .. "}, class)"
            end
            local code = ([[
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
                return function(_, FIELDS) return NEW end]]):gsub("%u%u%u+", {
                ADD = write("a.$ + b.$"), SUB = write("a.$ - b.$"), NEG = write("-a.$"), SCALE = write("a.$ * b"), REVERSE = write("a * b.$"),
                SHRINK = write("a.$ / b"), NEW = write("($ or 0) + 0.0"), FIELDS = concat(fields, ", "),
            })
            class.__new = compile(code, "=binder")(class, setmetatable, type, class.__mul, class.__div)
        end

        -- The behaviour of all instances of a type: members are looked up once and then kept here.
        local function newClass(id, name, traits)
            local methods, getters, setters, missing = {}, {}, {}, {}
            local class = { __name = name, __metatable = name, __gc = traits.finalize, __record = traits.record }
            local getItem, setItem
            if traits.items then
                local _, get, set = bind(id, "[]", false)
                getItem, setItem = get, set
            end

            local function resolve(key)
                if missing[key] or type(key) ~= "string" then return end
                local kind, a, b, c = bind(id, key, false)
                if kind == FAIL then error(a, 3) end
                if kind == METHOD then
                    methods[key] = wrap(a, b, c)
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
                if not get then
                    resolve(key)
                    found, get = methods[key], getters[key]
                    if found then return found end
                    if not get then
                        if not getItem then error(name .. " has no readable member '" .. tostring(key) .. "'", 2) end
                        local value, message = getItem(object, key)
                        if value == FAIL then error(message, 2) end
                        return value
                    end
                end
                local value, message = get(object)
                if value == FAIL then error(message, 2) end
                return value
            end

            function class.__newindex(object, key, value)
                local set = setters[key]
                if not set then
                    resolve(key)
                    set = setters[key]
                    if not set then
                        if not setItem then error(name .. " has no writable member '" .. tostring(key) .. "'", 2) end
                        local result, message = setItem(object, key, value)
                        if result == FAIL then error(message, 2) end
                        return
                    end
                end
                local result, message = set(object, value)
                if result == FAIL then error(message, 2) end
            end

            function class.__tostring(object) return class.__index(object, "ToString")(object) end
            if traits.equality then
                function class.__eq(a, b) return class.__index(a, "Equals")(a, b) end
            end
            if traits.count then class.__len = wrap(traits.count, 1, 1) end
            if traits.callable then
                function class.__call(object, ...) return class.__index(object, "Invoke")(object, ...) end
            end
            if traits.iterable then
                function class.__pairs(object)
                    return function(items) return checked(step(items)) end, checked(iterate(object))
                end
            end
            for event, operator in pairs(operators) do
                if traits[operator] then class[event] = method(id, operator, true) end
            end
            if traits.vector then addVectorMath(class, traits.vector) end
            return class
        end

        -- The type itself: static members, and calling it makes an instance.
        local function newType(id, name, class)
            local getters, setters = {}, {}
            local meta = { __name = name, __metatable = name, __type = id }
            local object = {}

            local function resolve(key)
                local kind, a, b, c = bind(id, key, true)
                if kind == FAIL then error(a, 3) end
                if kind == METHOD then
                    rawset(object, key, wrap(a, b, c))
                elseif kind == CONSTANT then
                    rawset(object, key, a)
                elseif kind == PROPERTY then
                    getters[key], setters[key] = a, b
                else
                    error(name .. " has no static member '" .. tostring(key) .. "'", 3)
                end
            end

            function meta.__index(_, key)
                if not getters[key] then
                    resolve(key)
                    if not getters[key] then return rawget(object, key) end
                end
                local value, message = getters[key]()
                if value == FAIL then error(message, 2) end
                return value
            end

            function meta.__newindex(_, key, value)
                if not setters[key] then resolve(key) end
                if not setters[key] then error(name .. "." .. tostring(key) .. " can't be set", 2) end
                local result, message = setters[key](value)
                if result == FAIL then error(message, 2) end
            end

            function meta.__tostring() return name end

            meta.__call = class and class.__new or function(_, ...)
                local new = method(id, "new", true)
                if not new then error(name .. " can't be made by scripts", 2) end
                meta.__call = function(_, ...) return new(...) end
                return new(...)
            end
            return setmetatable(object, meta)
        end

        cs = setmetatable({ alive = alive }, {
            __index = function(types, name)
                local found, message = findType(name)
                if found == FAIL then error(message, 2) end
                rawset(types, name, found)
                return found
            end,
        })

        function print(...)
            local texts = table.pack(...)
            for i = 1, texts.n do texts[i] = tostring(texts[i]) end
            log(concat(texts, "\t"))
        end

        -- Nothing here may start programs, load native code or leave the data folder.
        local function pathOf(name) return checked(resolvePath(name)) end
        local open, lines, remove, rename = io.open, io.lines, os.remove, os.rename
        function io.open(name, mode) return open(pathOf(name), mode) end
        function io.lines(name, ...) return lines(pathOf(name), ...) end
        function os.remove(name) return remove(pathOf(name)) end
        function os.rename(from, to) return rename(pathOf(from), pathOf(to)) end
        for _, name in ipairs { "popen", "input", "output", "tmpfile", "read" } do io[name] = nil end
        for _, name in ipairs { "execute", "exit", "getenv", "tmpname", "setlocale" } do os[name] = nil end
        for name in pairs(debug) do
            if name ~= "traceback" and name ~= "getinfo" then debug[name] = nil end
        end
        dofile, loadfile, string.dump, package.loadlib, package.searchpath = nil, nil, nil, nil, nil
        function load(chunk, name, _, ...) return compile(chunk, name, "t", ...) end

        package.path, package.cpath = "", ""
        package.searchers = {
            package.searchers[1],
            function(name)
                local found, message = findModule(name)
                if found == FAIL then error(message, 0) end
                return found, name
            end,
        }

        return function(message)
            if type(message) ~= "string" then message = tostring(message) end
            return traceback(message, 2)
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
                for key, call in pairs(functions) do functions[key] = wrap(call, -1, 0) end
                package.preload[name] = function() return assert(compile(code, "=" .. name))(functions) end
            end
        """;
}

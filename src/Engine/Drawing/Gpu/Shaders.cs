namespace Velmoor.Engine.Drawing.Gpu;

/// <summary>The programs that run on the graphics card.</summary>
internal static class Shaders
{
    public const int MostLamps = 8;

    private const string Start = "#version 330\nuniform float time;\n";

    /// <summary>Places a part, for the picture and for the shadow map.</summary>
    public const string PartPlacing = """
        layout(location = 0) in vec3 corner;
        layout(location = 1) in vec3 cornerNormal;
        layout(location = 2) in vec4 cornerPaint;
        layout(location = 3) in vec4 rowX;
        layout(location = 4) in vec4 rowY;
        layout(location = 5) in vec4 rowZ;
        layout(location = 6) in vec4 partPaint;
        layout(location = 7) in vec4 partOverlay;
        layout(location = 8) in vec4 partLight;
        layout(location = 9) in vec4 partTraits;
        uniform mat4 viewProjection;
        uniform float lampStrength;

        // Stretched parts need the normal of the stretched surface.
        vec3 turnedNormal() {
            return vec3(
                dot(cross(rowY.xyz, rowZ.xyz), cornerNormal),
                dot(cross(rowZ.xyz, rowX.xyz), cornerNormal),
                dot(cross(rowX.xyz, rowY.xyz), cornerNormal));
        }

        vec3 placed() {
            vec4 at = vec4(corner, 1.0);
            vec3 place = vec3(dot(rowX, at), dot(rowY, at), dot(rowZ, at));
            float wind = sin(time * 1.3 + place.x * 0.35 + place.z * 0.25) + 0.4 * sin(time * 3.1 + place.x * 1.7 - place.z);
            place.xz += partTraits.y * 0.13 * wind * vec2(0.8, 0.35);
            return place;
        }

        float glow() { return 2.2 * lampStrength * pow(partPaint.a, 1.0 / lampStrength); }
        """;

    private const string PartVertex = PartPlacing + """

        out vec3 place;
        out vec3 normal;
        out vec4 paint;
        flat out vec4 overlay;
        flat out vec4 light;
        flat out vec4 traits;
        out float cover; // of what is painted on the ground
        flat out int grain;

        void main() {
            float written = cornerPaint.a * 255.0 + 0.5;
            grain = int(written) / 32;
            cover = mod(floor(written), 32.0) / 31.0;
            place = placed();
            normal = turnedNormal();
            paint = vec4(partPaint.rgb * cornerPaint.rgb, glow());
            overlay = partOverlay;
            light = partLight;
            traits = partTraits;
            gl_Position = viewProjection * vec4(place, 1.0);
        }
        """;

    public const string ShadowVertex = Start + PartPlacing + """

        void main() {
            gl_Position = viewProjection * vec4(placed(), 1.0);
            if (partLight.a > 0.6)
                gl_Position = vec4(2.0, 2.0, 2.0, 1.0); // has faded away
        }
        """;

    public const string ShadowFragment = """
        #version 330
        void main() {}
        """;

    /// <summary>Two-tone sun, cool sky, warm ground, haze and the film that all colours end on.</summary>
    public const string Daylight = """

        uniform sampler2D shadowMap;
        uniform mat4 sunView;
        uniform vec3 sunDirection;
        uniform vec3 sunColour;
        uniform vec3 skyColour;
        uniform vec3 bounceColour;
        uniform vec3 limelight;
        uniform vec4 haze;
        uniform vec2 hazeRange;
        uniform vec3 eye;
        uniform float clouds;
        uniform vec3 opening; // in the roof: where its light falls, and its radius
        uniform int taps;
        uniform float richness;
        uniform vec4 lamps[8];
        uniform vec3 lampColours[8];
        uniform int lampCount;

        vec3 linear(vec3 picture) { return pow(picture, vec3(2.2)); }

        // The map holds the far sides of things, so what faces the sun never shades itself. Neighbours count by how near
        // they are: a light that only grazes a surface would otherwise draw its texels as stripes.
        float inSun(vec3 place, vec3 normal) {
            vec3 at = (sunView * vec4(place + normal * 0.02, 1.0)).xyz * 0.5 + 0.5;
            at.z -= mix(0.0012, 0.0004, smoothstep(0.0, 0.45, -dot(normal, sunDirection)));
            if (at.x < 0.0 || at.x > 1.0 || at.y < 0.0 || at.y > 1.0 || at.z > 1.0)
                return 1.0;
            vec2 spot = at.xy * vec2(textureSize(shadowMap, 0)) - 0.5;
            ivec2 texel = ivec2(floor(spot));
            vec2 share = fract(spot);
            float open = 0.0;
            for (int x = 1 - taps; x <= taps; x++) {
                float across = x == 1 - taps ? 1.0 - share.x : x == taps ? share.x : 1.0;
                for (int y = 1 - taps; y <= taps; y++) {
                    float along = y == 1 - taps ? 1.0 - share.y : y == taps ? share.y : 1.0;
                    open += at.z > texelFetch(shadowMap, texel + ivec2(x, y), 0).r ? 0.0 : across * along;
                }
            }
            return open / float((2 * taps - 1) * (2 * taps - 1));
        }

        float cloudless(vec3 place) {
            if (opening.z > 0.0)
                return smoothstep(opening.z, opening.z * 0.86, distance(place.xz - sunDirection.xz * place.y / sunDirection.y, opening.xy));
            if (clouds <= 0.0)
                return 1.0;
            vec2 at = place.xz * 0.11 + vec2(time * 0.045, time * 0.02);
            float cover = sin(at.x + 1.7 * sin(at.y * 0.7)) * sin(at.y * 1.2 + 1.3 * sin(at.x * 0.6 + 2.0));
            return 1.0 - clouds * smoothstep(0.35, 0.75, cover);
        }

        vec3 lampLight(vec3 place, vec3 normal) {
            vec3 sum = vec3(0.0);
            for (int i = 0; i < lampCount; i++) {
                vec3 way = lamps[i].xyz - place;
                float reach = clamp(1.0 - dot(way, way) / (lamps[i].w * lamps[i].w), 0.0, 1.0);
                float facing = smoothstep(0.25, 0.75, dot(normalize(way), normal) * 0.5 + 0.5);
                sum += lampColours[i] * reach * reach * (0.25 + 0.75 * facing);
            }
            return sum;
        }

        vec3 film(vec3 colour, vec3 place) {
            colour = mix(colour, haze.rgb, smoothstep(hazeRange.x, hazeRange.y, length(eye - place)) * haze.a);
            colour = vec3(1.0) - exp(-colour * 1.28);
            colour = mix(vec3(dot(colour, vec3(0.3, 0.59, 0.11))), colour, richness);
            return pow(max(colour, 0.0), vec3(1.0 / 2.2));
        }
        """;

    public const string Clearing = """

        uniform vec4 inSight; // what nothing may hide: its middle and its radius

        // How much of a roof, tree or foe gives way to the hero behind it. What is low hides nobody.
        float clearing(vec3 place, float rim) {
            int bits = int(rim * 255.0 + 0.5);
            bool isBody = bits > 127;
            bool isWhole = (bits & 1) == 1;
            bool isGiant = isBody && (bits & 2) == 2;
            if (inSight.w == 0.0 || isWhole || place.y < inSight.y + (isGiant ? -0.5 : isBody ? -0.1 : 0.3))
                return 0.0;
            vec3 way = inSight.xyz - eye;
            float share = dot(place - eye, way) / dot(way, way);
            if ((1.0 - share) * length(way) < (isGiant ? -0.4 : isBody ? 0.2 : 0.5)) // foes press against him, and giants stand on him
                return 0.0;
            float aside = length((place - eye) / share - way) / inSight.w;
            if (isGiant) // the warnings round the hero show, too
                return 1.0 - smoothstep(0.6, 0.95, aside);
            return isBody ? 0.8 * (1.0 - smoothstep(0.3, 0.6, aside)) : 1.0 - smoothstep(0.5, 1.0, aside); // a foe stays to be seen
        }
        """;

    /// <summary>What ground looks like from near: blades of grass, grains of sand, cobbles, planks, cracks, ripples.</summary>
    private const string Grain = """

        uniform sampler2D chance; // four random numbers for each of 256 x 256 cells

        vec4 hash(vec2 cell) { return texelFetch(chance, ivec2(cell) & 255, 0); }

        float patches(vec2 at) {
            vec2 cell = floor(at);
            vec2 share = at - cell;
            return texture(chance, (cell + 0.5 + share * share * (3.0 - 2.0 * share)) / 256.0).r;
        }

        // Tells how far the gap between two stones is, the way to the stone's middle, and a number of its own.
        vec4 stones(vec2 at) {
            vec2 cell = floor(at);
            vec4 nearest = vec4(9.0, 0.0, 0.0, 0.0);
            float second = 9.0;
            for (int i = 0; i < 9; i++) {
                vec2 other = cell + vec2(i % 3 - 1, i / 3 - 1);
                vec4 own = hash(other);
                vec2 way = other + 0.5 + (own.xy - 0.5) * 0.7 - at;
                float far = length(way);
                if (far < nearest.x) {
                    second = nearest.x;
                    nearest = vec4(far, way, own.z);
                } else {
                    second = min(second, far);
                }
            }
            return vec4(second - nearest.x, nearest.yzw);
        }

        // Makes the paint lighter or darker and bends the surface.
        float grained(int kind, vec2 at, inout vec3 up) {
            if (kind == 1) { // grass
                float blades = patches(vec2(at.x * 13.0 + at.y * 2.0, at.y * 4.5)) * 0.6 + patches(vec2(at.x * 27.0 - at.y * 4.0, at.y * 9.0)) * 0.4;
                return 0.86 + 0.3 * smoothstep(0.25, 0.8, blades);
            }
            if (kind == 2) { // sand and earth
                float speck = patches(at * 19.0);
                return 0.93 + 0.1 * patches(at * vec2(3.0, 7.0)) + 0.07 * smoothstep(0.75, 0.9, speck) - 0.12 * smoothstep(0.2, 0.1, speck);
            }
            if (kind == 3 || kind == 5) { // cobbles, rock
                vec4 stone = stones(at * (kind == 3 ? 1.9 : 0.75) + (kind == 3 ? 0.0 : 0.35) * patches(at * 2.0));
                float body = smoothstep(0.03, kind == 3 ? 0.16 : 0.07, stone.x);
                up = normalize(up - vec3(stone.y, 0.0, stone.z) * (kind == 3 ? 0.45 : 0.16) * body);
                return mix(kind == 3 ? 0.62 : 0.74, 0.9 + 0.2 * stone.w, body) * (0.96 + 0.08 * patches(at * 11.0));
            }
            if (kind == 4) { // planks
                float row = floor(at.y * 2.6);
                float along = at.x * 0.45 + hash(vec2(row, 3.0)).r;
                float gap = min(smoothstep(0.0, 0.07, fract(at.y * 2.6)), smoothstep(0.0, 0.02, fract(along)));
                return mix(0.55, 0.88 + 0.2 * hash(vec2(row, floor(along))).g, gap) * (0.93 + 0.14 * patches(vec2(at.x * 2.5, at.y * 24.0)));
            }
            if (kind == 6) { // snow and ice
                return 0.97 + 0.05 * patches(at * 2.2) + 0.35 * smoothstep(0.93, 0.97, hash(floor(at * 16.0)).r) * patches(at * 5.0 + time * 0.4);
            }
            return 1.0;
        }
        """;

    private const string PartFragment = Daylight + Clearing + Grain + """

        in vec3 place;
        in vec3 normal;
        in vec4 paint;
        flat in vec4 overlay;
        flat in vec4 light;
        flat in vec4 traits;
        in float cover;
        flat in int grain;
        out vec4 picture;

        const float dots[16] = float[](0.03, 0.53, 0.16, 0.66, 0.78, 0.28, 0.91, 0.41, 0.22, 0.72, 0.09, 0.59, 0.97, 0.47, 0.84, 0.34);

        void main() {
        #if SURFACE == 0
            float fade = max(light.a, clearing(place, traits.x));
            if (fade > 0.0 && fade >= dots[(int(gl_FragCoord.x) & 3) + (int(gl_FragCoord.y) & 3) * 4])
                discard;
        #endif

            vec3 up = normalize(normal);
            vec3 base = linear(paint.rgb);
            if (SURFACE == 1) {
                vec3 bare = up;
                float bareTone = cover < 1.0 ? grained(int(traits.z * 255.0 + 0.5), place.xz, bare) : 1.0;
                float tone = cover > 0.0 ? grained(grain, place.xz, up) : 1.0;
                up = normalize(mix(bare, up, cover));
                base *= mix(bareTone, tone, cover);
            }
            float gloss = SURFACE == 1 ? 0.0 : traits.z;
            if (SURFACE == 2) { // small waves, and foam where the bank is near
                vec2 wave = vec2(patches(place.xz * 1.1 + time * vec2(0.35, 0.2)), patches(place.zx * 1.3 - time * vec2(0.25, 0.3))) - 0.5;
                up = normalize(up + vec3(wave.x, 0.0, wave.y) * 0.7);
                gloss = 0.05;
                float crests = patches(place.xz * vec2(1.5, 3.2) + wave * 1.5 + vec2(time * 0.2, time * 0.35));
                base *= 0.9 + 0.25 * smoothstep(0.55, 0.75, crests);
                float shore = cover + wave.x * 0.25 + 0.05 * sin(time * 1.3 + place.x * 0.7);
                float foam = smoothstep(0.62, 0.68, shore) * (1.0 - 0.75 * smoothstep(0.74, 0.84, shore));
                base = mix(base, vec3(0.72, 0.84, 0.85), max(foam * 0.7, smoothstep(0.83, 0.87, crests) * 0.3));
            }
            float lit = smoothstep(0.46, 0.64, dot(up, -sunDirection) * 0.5 + 0.5);
            if (lit > 0.0)
                lit *= inSun(place, up) * cloudless(place);
            vec3 toEye = normalize(eye - place);
            vec3 share = traits.x > 0.4 ? limelight : vec3(1.0);
            vec3 colour = base * (share * (mix(bounceColour, skyColour, up.y * 0.5 + 0.5) + sunColour * lit) + lampLight(place, up));

            float rim = pow(1.0 - max(dot(up, toEye), 0.0), 3.0) * 0.35 * (0.4 + 0.6 * lit);
            colour += rim * traits.x * share * (0.3 + 0.7 * skyColour + sunColour * 0.35);
            float glint = pow(max(dot(up, normalize(toEye - sunDirection)), 0.0), 40.0);
            colour += glint * lit * gloss * sunColour * 0.6;
            colour += base * paint.a;
            colour = mix(colour, linear(overlay.rgb) * (0.55 + 0.75 * lit), overlay.a);
            colour += linear(light.rgb) * 2.5;
            picture = vec4(film(colour, place), 1.0);
        }
        """;

    /// <summary>Hulls behind what the player may use (kind 1) or has chosen (2), and the contour of small bodies (0).</summary>
    public const string OutlineVertex = Start + PartPlacing + """

        uniform vec3 eye;
        flat out float kind;
        flat out float rim;
        out vec3 place;

        void main() {
            kind = partTraits.w * 255.0;
            rim = partTraits.x;
            vec3 normal = normalize(turnedNormal());
            place = placed() + normal * (kind < 0.5 ? 0.042 : 0.035);
            if (kind < 0.5) // farther back, so that it shows round the whole body and not between its parts
                place += normalize(place - eye) * 0.15;
            gl_Position = viewProjection * vec4(place, 1.0);
        }
        """;

    public const string OutlineFragment = "#version 330\nuniform vec3 eye;" + Clearing + """

        uniform vec3 contour;
        flat in float kind;
        flat in float rim;
        in vec3 place;
        out vec4 picture;

        void main() {
            if (clearing(place, rim) > 0.2) // it would fill the hole through which the hero is seen
                discard;
            picture = vec4(kind < 0.5 ? contour : kind < 1.5 ? vec3(1.0, 0.85, 0.42) : vec3(0.93, 0.27, 0.17), 1.0);
        }
        """;

    /// <summary>Flat things of the air and on the ground. Their forms are drawn here, without textures.</summary>
    public const string QuadVertex = """
        #version 330
        layout(location = 0) in vec3 corner;
        layout(location = 1) in vec2 spot;
        layout(location = 2) in vec4 paint;
        layout(location = 3) in vec4 form;
        layout(location = 4) in vec2 size;
        uniform mat4 viewProjection;
        uniform vec3 eye;
        uniform float towardsEye; // metres by which depth counts as nearer, so that the ground does not cut them
        out vec2 at;
        out vec4 colour;
        flat out vec4 kind;
        flat out vec2 metres;
        out vec3 place;

        void main() {
            at = spot;
            colour = paint;
            kind = form;
            metres = size;
            place = corner;
            gl_Position = viewProjection * vec4(corner, 1.0);
            vec4 nearer = viewProjection * vec4(corner + normalize(eye - corner) * towardsEye, 1.0);
            gl_Position.z = nearer.z / nearer.w * gl_Position.w;
        }
        """;

    public const string QuadFragment = Start + Daylight + """

        in vec2 at;
        in vec4 colour;
        flat in vec4 kind; // form, how much it adds light, fill, edge
        flat in vec2 metres;
        in vec3 place;
        out vec4 picture;

        float inside(float distance) { return clamp(0.5 - distance / fwidth(distance), 0.0, 1.0); }

        void main() {
            int form = int(kind.x * 255.0 + 0.5);
            float cover = 1.0;
            vec3 tone = linear(colour.rgb);
            float far = length(at);
            if (form == 0) { // soft glow
                cover = pow(max(1.0 - far, 0.0), 1.7);
            } else if (form == 1) { // toy puff: a ball of two tones
                cover = inside(far - 0.96);
                vec3 bulge = vec3(at, sqrt(max(1.0 - far * far, 0.0)));
                tone *= 0.6 + 0.55 * smoothstep(-0.15, 0.35, dot(bulge, vec3(-0.45, 0.8, 0.4)));
            } else if (form == 2) { // spark of four points
                vec2 a = abs(at);
                cover = inside(sqrt(a.x) + sqrt(a.y) - 0.98);
            } else if (form == 3) { // ring in the air
                cover = inside(abs(far - 1.0 + kind.w) - kind.w + 0.02);
            } else if (form == 4) { // ribbon, soft at its sides
                cover = smoothstep(1.0, 0.55, abs(at.y));
            } else if (form == 5) { // drop or petal
                cover = inside(length(vec2(at.x * (1.7 + 0.9 * at.y), at.y)) - 0.95);
            } else if (form == 6) { // soft spot on the ground
                cover = smoothstep(1.0, 0.35, far);
            } else { // danger and reach on the ground: circle, line, fan
                float edge; // metres to the edge, negative inside
                float done; // 0 where the strike starts, 1 where it ends
                if (form == 7) {
                    edge = (far - 1.0) * metres.x;
                    done = far;
                } else if (form == 8) {
                    vec2 beyond = (abs(at) - 1.0) * metres;
                    edge = max(beyond.x, beyond.y);
                    done = at.y * 0.5 + 0.5;
                } else {
                    float angle = abs(atan(at.x, at.y));
                    edge = max((far - 1.0) * metres.x, (angle - metres.y) * far * metres.x);
                    done = far;
                }
                float body = inside(edge);
                float border = body * smoothstep(-0.16, -0.10, edge);
                float filled = inside((done - kind.z) * metres.x) * body;
                if (kind.w > 0.5) { // only the ring
                    cover = 0.8 * border * border;
                    tone *= 1.9;
                } else { // a dark edge for bright ground, a bright rim inside it for dark and for red ground
                    float dark = 1.0 - inside(edge + 0.06);
                    float rim = 1.0 - inside(edge + 0.17);
                    for (float inner = 1.0; inner < 10.0 * kind.w + 0.5; inner++)
                        rim = max(rim, inside(abs(edge + 0.12 + 0.26 * inner) - 0.05));
                    float front = filled * (1.0 - inside((done - kind.z) * (form == 8 ? 2.0 * metres.y : metres.x) + 0.12));
                    cover = body * max(0.56 + 0.34 * filled, max(rim, 0.9 * front));
                    vec3 bright = tone * 2.4 + vec3(0.9, 0.55, 0.2) * length(tone);
                    tone = mix(mix(mix(tone * 0.45, mix(tone * 1.8, bright, 0.1), filled), bright, max(rim, 0.35 * front)), tone * 0.05, dark);
                }
            }
            float alpha = cover * colour.a;
            if (alpha < 0.004)
                discard;
            picture = vec4(film(tone, place) * alpha, alpha * (1.0 - kind.y));
        }
        """;

    /// <summary>The program that draws one kind of surface with all its finery.</summary>
    public static GpuProgram Compile(SurfaceKind kind) => new(For(kind, PartVertex), For(kind, PartFragment));

    /// <summary>Completes a source that asks for SURFACE: 0 what stands, 1 ground, 2 water.</summary>
    public static string For(SurfaceKind kind, string source) =>
        $"{Start}#define SURFACE {kind switch { SurfaceKind.Ground => 1, SurfaceKind.Water => 2, _ => 0 }}\n{source}";
}
